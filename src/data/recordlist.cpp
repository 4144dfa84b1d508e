/*
 * Announces a changed count whenever rows come, go or are reset, and reports loading and error
 * through one signal.
 */
#include "data/recordlist.h"

RecordList::RecordList(QObject *parent) : QAbstractListModel(parent)
{
    connect(this, &QAbstractItemModel::rowsInserted, this, &RecordList::countChanged);
    connect(this, &QAbstractItemModel::rowsRemoved, this, &RecordList::countChanged);
    connect(this, &QAbstractItemModel::modelReset, this, &RecordList::countChanged);
}

void RecordList::setLoading(bool loading, const QString &error)
{
    // A new error alone still emits the signal.
    if (m_loading == loading && m_error == error)
        return;
    m_loading = loading;
    m_error = error;
    emit loadingChanged();
}
