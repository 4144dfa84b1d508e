pragma Singleton

import QtQuick

/// How the maker of the program can be reached. What is empty is not shown.
QtObject {
    property string website      ///< "https://…"
    property string websiteLabel ///< how it is written in a sentence
    property string socialPage
    property string whatsApp     ///< the links that open a chat there
    property string telegram
    property var phoneNumbers: [] ///< "+218…"
}
