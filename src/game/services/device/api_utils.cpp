/*
 * Opens store pages, promotions and mail through the system's links, and compares the running
 * version with the one on the store page. When OpenStore, OpenPromotion or SendMail cannot open a
 * link, NotifyPlayer logs and shows a translated message. The version check runs as a coroutine on
 * the caller's component and tells the player nothing itself; it leaves that to the callback.
 */
#include "game/services/device/api_utils.h"

#include <regex>

#include "game/core/app_settings.h"
#include "game/core/localization_manager.h"
#include "game/services/upcalls.h"
#include "platform/base/log.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"
#include "platform/os/links.h"

namespace {

// Returns an empty string if the page has no version.
std::string FindVersion(const std::string& page) {
    // Looks at 100 characters from the marker on. Tags go first, so that digits inside them do not
    // join the version: "Current Version</div><b>1.4.2</b>" becomes "Current Version1.4.2" and
    // then "1.4.2".
    size_t pos = page.find("Current Version");
    if (pos == std::string::npos) return "";
    static const std::regex tags("<[^>]*>"), nonDigits("[^0-9.]");
    return std::regex_replace(std::regex_replace(page.substr(pos, 100), tags, ""), nonDigits, "");
}

void NotifyPlayer(const std::string& key) {
    std::string message = Translate(key);
    LogDebug(message);
    upcall::showToast(message, 3);
}

std::string MajorMinor(const std::string& version) {
    size_t dot = version.find('.');
    // The second dot ends the result: "1.4.2" gives "1.4". With fewer dots find returns npos,
    // which keeps the whole text, so "1.4" and "7" stay as they are.
    return version.substr(0, dot == std::string::npos ? dot : version.find('.', dot + 1));
}

}   // namespace

void APIUtils::RateApp() { OpenStore(AppSettings::Instance().identifier); }

void APIUtils::OpenStore(const std::string& identifier) {
    // The identifier goes into the market link unescaped, so it has to pass this check first.
    if (!IsIdentifier(identifier)) return LogError("invalid application identifier: " + identifier);
    if (!Web::HasNetwork()) return NotifyPlayer("No internet connection");
    std::string page = AppSettings::Instance().StorePage(identifier);
    // The market link comes first and the web page is the fallback; the player gets a message only
    // if both fail.
    if (OpenLink("market://details?id=" + identifier)) return;
    if (!IsWebAddress(page) || !OpenLink(page)) NotifyPlayer("txt_no_store");
}

void APIUtils::OpenPromotion(const std::string& package, const std::string& link) {
    if (IsSamplePackage(package)) return NotifyPlayer("txt_sample_game");
    // Links of other kinds never reach OpenLink and are reported like a store that did not open.
    const bool isAllowed = IsWebAddress(link) || link.starts_with("market://");
    if (!isAllowed || !OpenLink(link)) NotifyPlayer("txt_no_store");
}

void APIUtils::OpenPromotion(const std::string& package) {
    const std::string id = UrlEncode(package), page = AppSettings::Instance().StorePage(id);
    // The package is passed on unescaped for the sample check; only the link uses the escaped id.
    OpenPromotion(package, IsWebAddress(page) ? page : "market://details?id=" + id);
}

bool APIUtils::SendMail(const std::string& address, const std::string& text) {
    if (OpenMail(address, text)) return true;
    NotifyPlayer("txt_no_mail");
    return false;
}

bool APIUtils::OpenMail(const std::string& address, const std::string& text) {
    std::string subject = UrlEncode(AppSettings::Instance().productName);
    // Without escaping, an & in the text would end the body and begin another mail field.
    return OpenLink("mailto:" + address + "?subject=" + subject + "&body=" + UrlEncode(text));
}

void APIUtils::MoreGame(const std::string& address) { OpenLink(address); }

void APIUtils::ShareApp() { ShareText(AppSettings::Instance().StorePage(AppSettings::Instance().identifier)); }

void APIUtils::CheckVesion(Component& script, std::function<void()> callback) {
    script.StartCoroutine(GoogleVersionCheck(std::move(callback)));
}

Coroutine APIUtils::GoogleVersionCheck(std::function<void()> callback) {
    if (!Web::HasNetwork()) co_return;
    const AppSettings& settings = AppSettings::Instance();
    std::string page = settings.StorePage(settings.identifier);
    // FindVersion searches for English words, so the page is requested in English. Appending with
    // & relies on the address already having a query.
    WebRequest request = Web::Get(IsWebAddress(page) ? page + "&hl=en" : page);
    co_await request;
    std::string version = request.Response().succeeded ? FindVersion(request.Response().text) : "";
    // A failed request and a page without a version both end here, leaving the callback and the
    // preference untouched.
    if (version.empty()) co_return;
    // Patch numbers do not count: 1.4.2 and 1.4.7 match and clear the stored popup time, while
    // 1.5.0 and 1.4.7 run the callback. The test is for difference, not for which is newer.
    if (MajorMinor(version) != MajorMinor(settings.version)) callback();
    else Preferences::Delete("SHOW_UPDATEPOPUP_TIME");
}
