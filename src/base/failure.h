#pragma once
#include <QString>
#include <exception>
#include <vector>

/// Why something could not be done, as a text that can be shown in any language: translation keys among fixed pieces. What the
/// system or a library says, in its own language, is for the log alone; the key says what to do.
class Failure : public std::exception
{
public:
    enum PieceKind { Key, Fixed, Logged };
    struct Piece
    {
        QString text;
        PieceKind kind;
    };
    static Piece key(const QString &text) { return {text, Key}; }
    static Piece fixed(const QString &text) { return {text, Fixed}; }
    static Piece logged(const QString &systemWords)
    {
        return {systemWords.isEmpty() ? QString() : QStringLiteral(" (%1)").arg(systemWords), Logged};
    }

    explicit Failure(const QString &key) : Failure({Piece{key, Key}}) {}
    Failure(std::vector<Piece> pieces);

    const std::vector<Piece> &pieces() const { return m_pieces; }
    QString message() const;                                                  ///< in the language in use
    const char *what() const noexcept override { return m_what.constData(); } ///< keys as they stand, for the log

private:
    std::vector<Piece> m_pieces;
    QByteArray m_what;
};

/// Nobody wants the result any more. It is no fault: nothing reports it.
class GivenUp : public Failure
{
public:
    GivenUp() : Failure(QStringLiteral("given up")) {}
};

/// The text to show for any exception. Layers below this one throw a std::runtime_error with a key; of all others, the log has
/// the words.
QString messageOf(const std::exception &error);
