#include "scales/scalelink.h"
#include "records/recordjson.h"

ScaleLink::ScaleLink(QObject *parent) : QObject(parent) {}
ScaleLink::~ScaleLink() = default;

QVariantMap ScaleLink::scaleMap() const { return m_scale ? toJson(*m_scale).toVariant().toMap() : QVariantMap(); }

void ScaleLink::setScaleMap(const QVariantMap &scale)
{
    setScale(scale.isEmpty() ? std::nullopt : std::optional(fromJson<SmartScale>(Json::fromVariant(scale))));
}

void ScaleLink::setScale(const std::optional<SmartScale> &scale)
{
    if (scale == m_scale)
        return;
    m_scale = scale;
    emit scaleChanged();
}

void ScaleLink::reconnect() {}

bool ScaleLink::serves(const QVariantMap &) const { return false; }
