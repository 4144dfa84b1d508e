#pragma once
#include "session/session.h"
#include "testing/waiting.h"
#include <gtest/gtest.h>

/// Opens the shop that `makeShop` has made, and signs its user in.
inline void signIn(Session &session)
{
    session.openShop();
    EXPECT_TRUE(comes([&] { return session.state() == Session::SignedOut; })) << session.error().toStdString();
    session.signIn("admin", "secret");
    EXPECT_TRUE(comes([&] { return session.state() == Session::SignedIn; }));
}
