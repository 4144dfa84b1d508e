#pragma once
#include <QString>
#include <exception>
#include <vector>

/// Why something could not be done, as a text that can be shown in any language: translation keys among fixed pieces.
class Failure : public std::exception
{
public:
    struct Piece
    {
        QString text;
        bool isKey;
    };
    static Piece key(const QString &text) { return {text, true}; }
    static Piece fixed(const QString &text) { return {text, false}; }

    explicit Failure(const QString &key) : Failure({Piece{key, true}}) {}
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

/// The text to show for any exception.
QString messageOf(const std::exception &error);
