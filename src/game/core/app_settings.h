#pragma once

#include "platform/io/record.h"

// What the game is called towards the outside, and where players are sent. Until the real pages are published, files of
// the game stand in for them; see Resources/Data/application.json.
struct AppSettings {
    std::string identifier, productName, version;
    std::string storePage;      // of an application, with its identifier for "{0}"
    std::string versionTable;   // with a sheet's key for "{0}" and its tab for "{1}"
    std::string supportMail;
    std::string communityPage;   // empty until it is published
    RECORD(identifier, productName, version, storePage, versionTable, supportMail, communityPage)

    static AppSettings& Instance();

    // Of the store's web page; a file as long as there is none.
    std::string StorePage(const std::string& application) const;
};

// Part by part, as whole numbers: 1.10 is newer than 1.9.1. What is no number counts as 0.
bool IsNewerVersion(std::string_view version, std::string_view than);
// Letters, digits, "." and "_".
bool IsIdentifier(std::string_view text);
