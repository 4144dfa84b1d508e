#include "lists/rowfigures.h"
#include "base/numbers.h"
#include "base/outcome.h"

RowFigures::RowFigures(const RecordList &list, const QString &right, const Read &read, QObject *parent)
    : QObject(parent), m_list(list), m_right(right), m_read(read)
{
    connect(&list, &RecordList::rightsChanged, this, &RowFigures::renew);
}

void RowFigures::follow(const RecordList &others)
{
    for (const auto change : {&RecordList::added, &RecordList::edited, &RecordList::removed})
        connect(&others, change, this, &RowFigures::renew);
}

/// Makes the views ask again, each for what it shows.
void RowFigures::renew()
{
    ++m_renewal;
    emit changed();
}

void RowFigures::forget()
{
    ++m_beginning;
    m_known.clear();
}

QVariant RowFigures::of(const QString &id)
{
    if (!m_right.isEmpty() && !m_list.isAllowed(m_right))
        return {};
    const auto known = m_known.constFind(id);
    if (known == m_known.constEnd() || known->renewal != m_renewal) {
        m_wanted.insert(id);
        if (!std::exchange(m_isReading, true)) // later: the other rows ask meanwhile
            QMetaObject::invokeMethod(
                this, [this] { launch(read()); }, Qt::QueuedConnection);
    }
    return known == m_known.constEnd() || !known->value ? QVariant() : *known->value;
}

QCoro::Task<> RowFigures::read()
{
    while (!m_wanted.isEmpty()) {
        const QStringList ids = std::exchange(m_wanted, {}).values();
        const int renewal = m_renewal, beginning = m_beginning;
        const auto [figures, error] = co_await whileAlive(this, outcomeOf(m_read(ids)));
        if (beginning != m_beginning)
            continue;
        m_error = error;
        for (const QString &id : ids) {
            m_known.insert(id, {std::nullopt, renewal}); // after a failure nobody tries again before the next renewal
            if (error.isEmpty())
                note(id, figures.value(id));
        }
        emit changed();
    }
    m_isReading = false;
}

void RowFigures::note(const QString &id, double value)
{
    m_known[id].value = value;
    const QString text = formatNumberTrimmed(value);
    m_places = std::max(m_places, int(text.section(u'.', 0, 0).size()));
    m_decimals = std::max(m_decimals, int(text.section(u'.', 1).size()));
}
