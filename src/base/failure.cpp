#include "base/failure.h"
#include <QCoreApplication>

Failure::Failure(std::vector<Piece> pieces) : m_pieces(std::move(pieces))
{
    for (const Piece &piece : m_pieces)
        m_what += piece.text.toUtf8();
}

QString Failure::message() const
{
    QString text;
    for (const Piece &piece : m_pieces)
        text += piece.isKey ? qtTrId(piece.text.toUtf8().constData()) : piece.text;
    return text;
}

QString messageOf(const std::exception &error)
{
    const auto failure = dynamic_cast<const Failure *>(&error);
    return failure ? failure->message() : qtTrId(error.what());
}
