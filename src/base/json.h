#pragma once
#include <QString>
#include <QVariant>
#include <utility>
#include <variant>
#include <vector>

/// A JSON value that keeps what stored files rely on and Qt's own JSON loses: the order of keys, and 10.0 as a real.
class Json
{
public:
    using Array = std::vector<Json>;
    using Object = std::vector<std::pair<QString, Json>>;

    Json() = default;
    Json(std::nullptr_t) {}
    Json(bool value) : m_value(value) {}
    Json(int value) : m_value(qint64(value)) {}
    Json(qint64 value) : m_value(value) {}
    Json(double value) : m_value(value) {}
    Json(const QString &value) : m_value(value) {}
    Json(const char *value) : m_value(QString::fromUtf8(value)) {}
    Json(Array value) : m_value(std::move(value)) {}
    Json(Object value) : m_value(std::move(value)) {}

    static Json parse(const QByteArray &utf8); ///< throws on anything but one complete JSON value in valid UTF-8
    QByteArray toText(int indent = 0) const;   ///< compact, or with each level on lines of its own

    static Json fromVariant(const QVariant &value);
    QVariant toVariant() const;

    template <class T> const T *as() const { return std::get_if<T>(&m_value); }
    bool isNull() const { return as<std::monostate>(); }
    bool isNumber() const { return as<qint64>() || as<double>(); }
    double toDouble() const; ///< of a number
    const char *typeName() const;

    /// The value of a key; null when this is no object or lacks the key.
    const Json &operator[](const QString &key) const;
    /// Sets a key in its place, or behind the others. Turns a null into an object.
    void set(const QString &key, Json value);

    bool operator==(const Json &) const = default;

private:
    std::variant<std::monostate, bool, qint64, double, QString, Array, Object> m_value;
};
