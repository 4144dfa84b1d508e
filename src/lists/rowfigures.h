#pragma once
#include "lists/recordlist.h"

/// A figure beside each record of a list, such as what a client owes. It is read when a view asks for it, together with all that
/// are asked for at the same time, and again after whatever may have changed it; the old one stays until the new one is there.
/// `WithFigures` shows it in rows.
class RowFigures : public QObject
{
    Q_OBJECT
public:
    /// Reads the figures of some records. Those that are missing in the answer are 0.
    using Read = std::function<QFuture<QHash<QString, double>>(const QStringList &ids)>;

    /// For those who have the right; without one, for everybody.
    RowFigures(const RecordList &list, const QString &right, const Read &read, QObject *parent = nullptr);

    /// Renews the figures whenever a record of another list, such as the documents, is added, changed or deleted: those that this has
    /// touched, where the other list knows them.
    void follow(const RecordList &others);
    void renew();
    void renew(const QStringList &ids);
    /// The same for figures of something else, which must not be shown meanwhile.
    void forget();

    QVariant of(const QString &id); ///< invalid until it is known
    QString error() const { return m_error; }
    // The most digits that any figure has had before and after its point, so that all can stand in line.
    int places() const { return m_places; }
    int decimals() const { return m_decimals; }

signals:
    void changed(); ///< or they may have

private:
    bool isAllowed() const;
    void want(const QString &id);
    QCoro::Task<> read();
    void note(const QString &id, double value);

    struct Known
    {
        std::optional<double> value; ///< none when it couldn't be read
        int renewal;                 ///< in which it was
    };
    const RecordList &m_list;
    const QString m_right;
    const Read m_read;
    QHash<QString, Known> m_known;
    QSet<QString> m_wanted, m_beingRead;
    int m_renewal = 0, m_beginning = 0; ///< count what happens while figures are read
    bool m_isReading = false;
    QString m_error;
    int m_places = 1, m_decimals = 0;
};

/// Rows that show such figures, by `showFigures` in their constructor.
template <class Rows> class WithFigures : public Rows
{
public:
    using Rows::Rows;

    QHash<int, QByteArray> roleNames() const override
    {
        QHash<int, QByteArray> names = Rows::roleNames();
        names.insert({{Figure, m_role}, {Error, m_role + "Error"}, {Places, m_role + "Places"}, {Decimals, m_role + "Decimals"}});
        return names;
    }
    QVariant data(const QModelIndex &index, int role) const override
    {
        switch (role) {
        case Figure: return index.isValid() ? figureAt(index.row()) : QVariant();
        case Error: return m_figures->error();
        case Places: return m_figures->places();
        case Decimals: return m_figures->decimals();
        default: return Rows::data(index, role);
        }
    }

protected:
    /// Shows them in a role such as `balance`. Beside it `balanceError` says why one isn't known; `balancePlaces` and `balanceDecimals`
    /// tell how much room all of them need. Figures without a parent become the rows' own.
    void showFigures(const QByteArray &role, RowFigures *figures)
    {
        m_role = role;
        m_figures = figures;
        if (!figures->parent())
            figures->setParent(this);
        QObject::connect(figures, &RowFigures::changed, this, [this] {
            if (const int count = this->rowCount())
                emit this->dataChanged(this->index(0), this->index(count - 1), {Figure, Error, Places, Decimals});
        });
    }
    RowFigures *figures() const { return m_figures; }
    virtual QVariant figureAt(int row) const { return m_figures->of(this->rows()[row].id); } ///< where a row may have none

private:
    enum { Figure = Qt::UserRole + 1000, Error, Places, Decimals };
    QByteArray m_role;
    RowFigures *m_figures = nullptr;
};
