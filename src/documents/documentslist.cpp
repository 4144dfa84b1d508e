#include "documents/documentslist.h"
#include "session/session.h"

DocumentsList::DocumentsList(const RecordKind &kind, Session &session)
    : PagedList(session.repository<DocumentSummaries>(), kind), m_session(session), m_documents(session.worker())
{
    connect(&m_till, &OpenDocuments::countChanged, this, [this] { keepDrafts(m_drafts); });
}

OpenDocuments *DocumentsList::till()
{
    if (m_till.count() == 0) {
        m_till.openNew(DocumentType::Sale);
        launch(reopenDrafts());
    }
    return &m_till;
}

QString DocumentsList::draftsKey() const { return QStringLiteral("openBills ") + m_session.profiles().currentPos(); }

void DocumentsList::keepDrafts(QStringList ids)
{
    ids.removeIf([this](const QString &id) { return !m_till.find(id); });
    if (std::exchange(m_drafts, ids) != ids)
        m_session.prefs().set(draftsKey(), Json::fromVariant(ids));
}

QCoro::Task<> DocumentsList::reopenDrafts()
{
    const QStringList ids = m_session.prefs().value(draftsKey()).toVariant().toStringList();
    if (ids.isEmpty())
        co_return;
    const QPointer self = this;
    const QFuture<QList<Document>> loading = m_documents.load(ids, this);
    const QList<Document> drafts = co_await loading;
    if (!self)
        co_return;
    for (const Document &draft : drafts)
        if (!draft.submittedAt.isValid() && !draft.deletedAt.isValid())
            m_till.add(draft);
    keepDrafts(m_drafts + ids);
}

bool DocumentsList::can(Action action, bool isConfirmed, bool isDeleted) const
{
    const bool isDraft = !isConfirmed && !isDeleted;
    switch (action) {
    case Edit: return isDraft && isAllowed(QStringLiteral("canEditDocuments"));
    case Confirm: return isDraft && isAllowed(QStringLiteral("canConfirmDocuments"));
    case Delete: return !isDeleted && canDelete();
    case Erase: return isDeleted && isAllowed(QStringLiteral("canDeletePermanently"));
    case Restore: return isDeleted;
    case Copy: return true;
    }
    return false;
}

RowsQuery DocumentsList::query(const QVariantMap &where, const QString &searchText) const
{
    auto filter = fromJson<DocumentFilter>(Json::fromVariant(where));
    filter.searchText = searchText;
    return {documentWhere(filter), {"date", "rowid"}, true};
}

Author DocumentsList::user() const { return m_session.user() ? Author(*m_session.user()) : Author(); }

void DocumentsList::tell(const Document &document, bool isNew)
{
    if (!isNew) {
        refresh({document.id});
        return;
    }
    DocumentSummary added;
    added.id = document.id;
    put(added); // views read the rest of it
    if (!document.submittedAt.isValid())
        keepDrafts(m_drafts + QStringList{document.id});
    emit this->added(document.id);
}

QCoro::Task<Document> DocumentsList::saveDocument(Document document, std::optional<Document> loaded)
{
    const QPointer self = this;
    const QFuture<Document> saving = m_documents.save(document, loaded);
    const Document stored = co_await saving;
    if (self)
        tell(stored, document.id.isEmpty());
    co_return stored;
}

QCoro::Task<PaidBill> DocumentsList::pay(Document bill, QList<Payment> payments, std::optional<Document> loaded)
{
    const QPointer self = this;
    const QFuture<PaidBill> paying = m_documents.pay(bill, payments, user(), loaded);
    const PaidBill paid = co_await paying;
    if (self) {
        if (paid.voucher)
            tell(*paid.voucher, true);
        tell(paid.bill, bill.id.isEmpty());
    }
    co_return paid;
}

QCoro::Task<Document> DocumentsList::confirm(QString id)
{
    const QPointer self = this;
    demand(can(Confirm, false, false));
    const QFuture<Document> confirming = m_documents.confirm(id, user());
    const Document stored = co_await confirming;
    if (self)
        tell(stored, false);
    co_return stored;
}

QCoro::Task<> DocumentsList::setDeleted(QString id, bool deleted)
{
    const QPointer self = this;
    demand(!deleted || canDelete());
    const QFuture<void> marking = m_documents.setDeleted({id}, deleted);
    co_await marking;
    if (self)
        refresh({id});
}

QCoro::Task<> DocumentsList::erase(QString id)
{
    const QPointer self = this;
    demand(can(Erase, false, true));
    const QFuture<void> erasing = m_documents.erase(id);
    co_await erasing;
    if (!self)
        co_return;
    take(id);
    emit removed(id);
}
