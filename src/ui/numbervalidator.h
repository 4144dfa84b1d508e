#pragma once
#include <QValidator>
#include <qqmlintegration.h>

/// Lets a field hold nothing but a number being typed. Digits of an Arabic keyboard become Western ones.
class NumberValidator : public QValidator
{
    Q_OBJECT
    QML_ELEMENT
    /// Most digits after the point; -1 for any number of them, 0 for whole numbers.
    Q_PROPERTY(int decimals MEMBER m_decimals NOTIFY changed)
    Q_PROPERTY(bool negative MEMBER m_negative NOTIFY changed) ///< may have a sign
public:
    State validate(QString &text, int &cursor) const override;

signals:
    void refused(const QString &text) const; ///< it has a comma or a point that makes it no number for this field

private:
    int m_decimals = -1;
    bool m_negative = false;
};
