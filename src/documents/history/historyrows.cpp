#include "documents/history/historyrows.h"

HistoryRows::HistoryRows(QObject *parent) : QAbstractListModel(parent)
{
    connect(this, &HistoryRows::wishChanged, this, &HistoryRows::load);
}

/// The old rows stay until the new ones are there.
void HistoryRows::load()
{
    m_request = std::make_unique<QObject>();
    m_hasMore = false;
    if (mayRead())
        launch(read());
}

void HistoryRows::fetchMore(const QModelIndex &parent)
{
    if (canFetchMore(parent))
        launch(read());
}
