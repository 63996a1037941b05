#pragma once

#include "platform/io/record.h"

// The application's identity and external links. Until the real pages are published, bundled files replace them; see
// Resources/Data/application.json.
struct AppSettings {
    std::string identifier, productName, version;
    std::string storePage;        // "{0}" is the application identifier
    std::string versionTable;     // "{0}" is the spreadsheet key, "{1}" its tab
    std::string houseAdsConfig;   // a web address, or empty for the shipped configuration
    std::string moreGamesTable;   // "{0}" is the spreadsheet key, "{1}" its tab
    std::string supportMail;
    std::string communityPage;   // empty until it is published
    std::string countryLookup;   // answers {"country": "DE"}
    std::string mailSheet;       // "{0}" is the spreadsheet key, "{1}" its tab
    std::string supportForm;
    std::string chatApplication;   // names the game's chat in the log
    // For development: log in as the shared device `testDevice`, whose account anybody can use.
    bool isRandomId = false;
    std::string testDevice;
    RECORD(identifier, productName, version, storePage, versionTable, houseAdsConfig, moreGamesTable, supportMail,
           communityPage, countryLookup, mailSheet, supportForm, chatApplication, isRandomId, testDevice)

    static AppSettings& Instance();

    // Returns the URL of an application's store page, or a local file until that is published.
    std::string StorePage(const std::string& application) const;
};

// Compares numerically, part by part: 1.10 is newer than 1.9.1. Non-numeric parts count as 0.
bool IsNewerVersion(std::string_view version, std::string_view baseline);
// True for a non-empty string of letters, digits, "." and "_".
bool IsIdentifier(std::string_view text);
// True for the invented games that the house ads ship with.
inline bool IsSamplePackage(std::string_view package) { return package.starts_with("skyrovant.sample."); }
