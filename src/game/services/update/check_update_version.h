#pragma once

#include "game/core/singleton.h"

// This application's row in the published version table.
struct CheckUpdateVersionInfo {
    std::string package, version, versionForceUpdate;
    std::string packageChange;   // the application that replaces this one, or empty
};

// Checks the published version table for a newer version or a replacement application.
class CheckUpdateVersion : public TSingleton<CheckUpdateVersion> {
public:
    using Rows = std::vector<std::vector<std::string>>;
    using OnChangeLink = std::function<void(const std::string& package)>;

    // Calls onComplete if there is a newer version, or onChangeLink if another application replaces this one. A
    // replacement is remembered, so later launches skip the download. Neither is called if the download fails.
    void CheckUpdateGame(std::function<void()> onComplete, OnChangeLink onChangeLink);

    // Downloads the table's rows, skipping the header and stopping at the first row without a label.
    void GetTable(const std::string& id, const std::string& gridId, std::function<void(const Rows&)> callBack);
    void LoadWebClient(const std::string& id, const std::string& gridId,
                       std::function<void(const std::string&)> callBack);

    bool IsDataLoaded = false;
    std::optional<CheckUpdateVersionInfo> versionInfo;

    void OnCreate() override { KeepFirstInstance(); }

private:
    void Evaluate(const Rows& rows, const std::function<void()>& onComplete, const OnChangeLink& onChangeLink);
    bool MustUpdate() const;
    Coroutine GetRequest(std::string uri, std::function<void(const std::string&)> callBack);

    std::string AndroidSheetId, GridId = "0";
    PROPERTIES(TSingleton<CheckUpdateVersion>, AndroidSheetId, GridId)
};
