#pragma once

#include "game/core/singleton.h"

// Our application's row of the published table of versions.
struct CheckUpdateVersionInfo {
    std::string package, version, versionForceUpdate;
    std::string packageChange;   // the application that has taken this one's place, or empty
};

// Reads the published table of versions, and tells whether there is a newer one or another application instead.
class CheckUpdateVersion : public TSingleton<CheckUpdateVersion> {
public:
    using Rows = std::vector<std::vector<std::string>>;
    using OnChangeLink = std::function<void(const std::string& package)>;

    // Calls the first for a newer version, the second when another application has taken this one's place. That is
    // remembered, so that the next start needs no table. Without a network neither is called.
    void CheckUpdateGame(std::function<void()> onComplete, OnChangeLink onChangeLink);

    // Without its header, up to the first line that has no label.
    void GetTable(const std::string& id, const std::string& gridId, std::function<void(const Rows&)> callBack);
    void LoadWebClient(const std::string& id, const std::string& gridId,
                       std::function<void(const std::string&)> callBack);

    bool IsDataLoaded = false;
    std::optional<CheckUpdateVersionInfo> versionInfo;

    void Created() override;

private:
    void Evaluate(const Rows& rows, const std::function<void()>& onComplete, const OnChangeLink& onChangeLink);
    bool MustUpdate() const;
    Routine GetRequest(std::string uri, std::function<void(const std::string&)> callBack);

    std::string AndroidSheetId, GridId = "0";
    AUTHORED(TSingleton<CheckUpdateVersion>, AndroidSheetId, GridId)
};
