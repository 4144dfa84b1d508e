#include "lists/rowfigures.h"
#include "base/numbers.h"
#include "base/outcome.h"

RowFigures::RowFigures(const RecordList &list, const QString &right, const Read &read, QObject *parent)
    : QObject(parent), m_list(list), m_right(right), m_read(read)
{
    connect(&list, &RecordList::rightsChanged, this, qOverload<>(&RowFigures::renew));
}

void RowFigures::follow(const RecordList &others)
{
    for (const auto change : {&RecordList::added, &RecordList::edited, &RecordList::removed})
        connect(&others, change, this, [this, &others] { others.touched() ? renew(*others.touched()) : renew(); });
}

/// Makes the views ask again, each for what it shows.
void RowFigures::renew()
{
    ++m_renewal;
    emit changed();
}

/// Only those that somebody has asked for.
void RowFigures::renew(const QStringList &ids)
{
    if (isAllowed())
        for (const QString &id : ids)
            if (m_known.contains(id) || m_beingRead.contains(id))
                want(id);
}

void RowFigures::forget()
{
    ++m_beginning;
    m_known.clear();
}

bool RowFigures::isAllowed() const { return m_right.isEmpty() || m_list.isAllowed(m_right); }

void RowFigures::want(const QString &id)
{
    m_wanted.insert(id);
    if (!std::exchange(m_isReading, true)) // later: the other rows ask meanwhile
        QMetaObject::invokeMethod(
            this, [this] { launch(read()); }, Qt::QueuedConnection);
}

QVariant RowFigures::of(const QString &id)
{
    if (!isAllowed())
        return {};
    const auto known = m_known.constFind(id);
    if (known == m_known.constEnd() || known->renewal != m_renewal)
        want(id);
    return known == m_known.constEnd() || !known->value ? QVariant() : *known->value;
}

QCoro::Task<> RowFigures::read()
{
    while (!m_wanted.isEmpty()) {
        m_beingRead = std::exchange(m_wanted, {});
        const QStringList ids = m_beingRead.values();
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
    m_beingRead.clear();
    m_isReading = false;
}

void RowFigures::note(const QString &id, double value)
{
    m_known[id].value = value;
    const QString text = formatNumberTrimmed(value);
    m_places = std::max(m_places, int(text.section(u'.', 0, 0).size()));
    m_decimals = std::max(m_decimals, int(text.section(u'.', 1).size()));
}
