/*
 * Compares the installed application with its row in a downloaded table and tells the caller about
 * a replacement or a newer version. CheckUpdateGame tries a stored replacement first, then the
 * result already loaded in this run, and downloads otherwise. GetTable, LoadWebClient and
 * GetRequest pass the reply up through nested callbacks until Evaluate receives parsed rows.
 * Evaluate leaves its result in versionInfo and IsDataLoaded, which later calls reuse without a
 * request. A replacement takes precedence over a newer version, so at most one of the two
 * callbacks runs per check.
 */
#include "game/services/update/check_update_version.h"

#include "game/core/app_settings.h"
#include "game/core/format_text.h"
#include "game/core/utils_read_csv.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"

namespace {

constexpr const char* movedKey = "CheckUpdateVersionInfoChangePackage";
constexpr size_t cellCount = 5;

CheckUpdateVersion::Rows ReadTable(const std::string& text) {
    CheckUpdateVersion::Rows rows = UtilsReadCSV::ReadSheet(text);
    // Short rows are padded with empty cells to five, so Evaluate can read cells[1] to cells[4]
    // without checking the length. Longer rows keep their extra cells.
    for (std::vector<std::string>& cells : rows) cells.resize(std::max(cells.size(), cellCount));
    return rows;
}

}   // namespace

void CheckUpdateVersion::CheckUpdateGame(std::function<void()> onComplete, OnChangeLink onChangeLink) {
    std::string moved = Preferences::Get(movedKey, "");
    if (IsIdentifier(moved)) {
        if (onChangeLink) onChangeLink(moved);
    } else if (!IsDataLoaded) {
        GetTable(AndroidSheetId, GridId,
                 [this, onComplete, onChangeLink](const Rows& rows) { Evaluate(rows, onComplete, onChangeLink); });
    } else if (MustUpdate() && onComplete) onComplete();
}

void CheckUpdateVersion::Evaluate(const Rows& rows, const std::function<void()>& onComplete,
                                  const OnChangeLink& onChangeLink) {
    for (const std::vector<std::string>& cells : rows) {
        if (cells[1] != AppSettings::Instance().identifier) continue;
        versionInfo = {cells[1], cells[2], cells[3], cells[4]};
        break;
    }
    if (versionInfo && !versionInfo->packageChange.empty()) {
        const std::string& package = versionInfo->packageChange;
        // The identifier is checked before it is stored, because CheckUpdateGame acts on a stored
        // one without asking the table again.
        if (!IsIdentifier(package)) return LogError("invalid application identifier in the version table: " + package);
        Preferences::Set(movedKey, package);
        Preferences::SaveSoon();
        if (onChangeLink) onChangeLink(package);
        return;
    }
    if (MustUpdate() && onComplete) onComplete();
    LogDebug("get table complete");
    IsDataLoaded = true;
}

bool CheckUpdateVersion::MustUpdate() const {
    // False while versionInfo is empty, as when no row matches this application.
    return versionInfo && IsNewerVersion(versionInfo->version, AppSettings::Instance().version);
}

void CheckUpdateVersion::GetTable(const std::string& id, const std::string& gridId,
                                  std::function<void(const Rows&)> callBack) {
    LoadWebClient(id, gridId, [callBack](const std::string& text) { callBack(ReadTable(text)); });
}

void CheckUpdateVersion::LoadWebClient(const std::string& id, const std::string& gridId,
                                       std::function<void(const std::string&)> callBack) {
    std::string address = FormatText(AppSettings::Instance().versionTable, {UrlEncode(id), UrlEncode(gridId)});
    StartCoroutine(GetRequest(address, std::move(callBack)));
}

Coroutine CheckUpdateVersion::GetRequest(std::string uri, std::function<void(const std::string&)> callBack) {
    constexpr float timeout = 10;   // s
    WebRequest request = Web::Get(uri, timeout);
    co_await request;
    if (request.Response().succeeded) callBack(request.Response().text);
    else LogDebug(uri + ": " + request.Response().text);
}
COMPONENT(CheckUpdateVersion)
