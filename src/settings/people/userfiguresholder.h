#pragma once
#include "base/flow.h"
#include "ledger/salesfigures.h"
#include <QObject>
#include <QVariant>
#include <qqmlintegration.h>

/// What the signed-in user has done in a period, for their own page. A new period is added up at once.
class UserFiguresHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariant from MEMBER m_from NOTIFY periodChanged) ///< a date, or null
    Q_PROPERTY(QVariant to MEMBER m_to NOTIFY periodChanged)
    Q_PROPERTY(int documentsCount READ documentsCount NOTIFY figuresChanged)
    Q_PROPERTY(double profit READ profit NOTIFY figuresChanged)
    Q_PROPERTY(double expenses READ expenses NOTIFY figuresChanged)
    Q_PROPERTY(bool loaded MEMBER m_loaded NOTIFY figuresChanged)
    Q_PROPERTY(QString error MEMBER m_error NOTIFY figuresChanged) ///< why there are none
public:
    explicit UserFiguresHolder(QObject *parent = nullptr);

    int documentsCount() const { return m_figures.documentsCount; }
    double profit() const { return m_figures.profit; }
    double expenses() const { return m_figures.expenses; }

    Q_INVOKABLE void load() { launch(doLoad()); }

signals:
    void periodChanged();
    void figuresChanged();

private:
    QCoro::Task<> doLoad();

    QVariant m_from, m_to;
    UserFigures m_figures;
    bool m_loaded = false;
    QString m_error;
    int m_questions = 0;
};
