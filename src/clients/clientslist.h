#pragma once
#include "clients/clientsrepository.h"
#include "lists/pagedlist.h"

/// The clients that aren't deleted. Beside the fields of a client, views have his `balance`, for those who may see that: positive
/// when the shop owes, negative when he does. It is undefined until it is known; `balanceError` says why it isn't.
class ClientsList : public PagedList<Client>
{
    Q_OBJECT
    Q_PROPERTY(int balancePlaces READ balancePlaces NOTIFY balancesChanged)
    Q_PROPERTY(int balanceDecimals READ balanceDecimals NOTIFY balancesChanged)
public:
    /// Balances follow the list of documents.
    ClientsList(const ClientsRepository &clients, const RecordKind &kind, RecordList &documents);

    /// A search also finds the names that lie in what was typed.
    RowsQuery query(const QVariantMap &where, const QString &searchText) const override;
    /// A new one starts with a phone number to fill in.
    QVariantMap record(const QString &id) const override;
    /// Asks itself, and also what becomes of the clients' documents.
    void planRemoval(const QStringList &ids) override;

    /// As far as it is known. Asking for it has it read, together with all that others ask for at the same time.
    QVariant balance(const QString &id);
    QString balanceError() const { return m_balanceError; }
    // The most digits that any balance has before and after its point, so that all can stand in line.
    int balancePlaces() const { return m_places; }
    int balanceDecimals() const { return m_decimals; }

signals:
    void balancesChanged(); ///< or may have

protected:
    PagedRowsOf<Client> *makeRows() override;

private:
    void renewBalances();
    QCoro::Task<> readBalances();
    QCoro::Task<> askAndRemove(QStringList ids);

    struct Balance
    {
        std::optional<double> value; ///< none when it couldn't be read
        int renewal;                 ///< in which it was
    };
    const ClientsRepository &m_clients;
    RecordList &m_documents;
    QHash<QString, Balance> m_balances;
    QSet<QString> m_wanted;
    int m_renewal = 0; ///< counts the changes of documents
    bool m_isReading = false;
    QString m_balanceError;
    int m_places = 1, m_decimals = 0;
};
