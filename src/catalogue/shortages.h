#pragma once
#include <QCoroTask>
#include <QString>

/// Notes that the shop runs short of something. What is noted already is noted again only after a yes.
QCoro::Task<> addToShortages(QString title);
