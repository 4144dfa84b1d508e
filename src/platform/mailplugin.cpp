/*
 * Hands out the one mail plug-in that loadPlugin keeps.
 */
#include "platform/mailplugin.h"
#include "platform/plugin.h"

MailPlugin &mailPlugin() { return loadPlugin<MailPlugin>("talvoro-mail"); }
