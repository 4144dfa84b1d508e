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
        if (piece.kind != Logged)
            text += piece.kind == Key ? qtTrId(piece.text.toUtf8().constData()) : piece.text;
    return text;
}

QString messageOf(const std::exception &error)
{
    if (const auto failure = dynamic_cast<const Failure *>(&error))
        return failure->message();
    const QString text = qtTrId(error.what());
    return text == QString::fromUtf8(error.what()) ? qtTrId("unexpected failure") : text;
}
