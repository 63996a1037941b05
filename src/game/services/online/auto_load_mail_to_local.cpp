#include "game/services/online/auto_load_mail_to_local.h"

#include "game/core/app_settings.h"
#include "game/core/format_text.h"
#include "game/core/utils_read_csv.h"
#include "game/data/static.h"
#include "game/services/online/my_play_fab_manager.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"

namespace {

constexpr const char* mailKey = "MailGoogleInfos";              // for another account, "/" and its key follow
constexpr float timeout = 7;                                    // s
constexpr size_t idCell = 0, playerCell = 1, contentCell = 3;   // the sheet's columns

}   // namespace

bool MailGoogleInfos::IsHasNewMail() const {
    return std::ranges::count(mails, MailGoogleInfo::Status::New, &MailGoogleInfo::status) > 0;
}

void AutoLoadMailToLocal::OnCreate() {
    TSingleton::OnCreate();
    Read();
}

void AutoLoadMailToLocal::ChangeAccount(const std::string& previous, const std::string& current) {
    const std::string previousKey = mailKey + ("/" + previous), currentKey = mailKey + ("/" + current);
    Preferences::Set(previousKey, Preferences::Get(mailKey, ""));
    Preferences::Set(mailKey, Preferences::Get(currentKey, ""));
    Preferences::Delete(currentKey);
    if (!HasInstance()) return;
    Instance().Read();
    Instance().StopCoroutines();
    Instance().Start();
}

Coroutine AutoLoadMailToLocal::LoadDataFromGoogleSheet() {
    co_await Until{MyPlayFabManager::IsLoggedOnPlayFab};
    const std::string& address = AppSettings::Instance().mailSheet;
    WebRequest request = Web::Get(FormatText(address, {UrlEncode(AndroidSheetId), UrlEncode(GridIdSmall)}), timeout);
    co_await request;
    if (!request.Response().succeeded) co_return LogDebug("Error: " + request.Response().text);
    const auto rows = UtilsReadCSV::ReadCSV(request.Response().text, ',');
    for (size_t index = 1; index < rows.size(); ++index) {
        const std::vector<std::string>& cells = rows[index];
        if (cells.size() > contentCell && cells[playerCell] == MyPlayFabManager::AccountId())
            AddNewMail(cells[idCell], cells[contentCell]);
    }
}

void AutoLoadMailToLocal::AddNewMail(const std::string& id, const std::string& content) {
    if (std::ranges::count(listMailLocal.mails, id, &MailGoogleInfo::id) > 0) return;
    std::tm today = Static::CurrentDate();
    std::string date = FormatText("{0:00}/{1:00}/{2}", {today.tm_mday, today.tm_mon + 1, today.tm_year + 1900});
    listMailLocal.mails.push_back({.id = id, .content = content, .date = date});
    Store();
}

void AutoLoadMailToLocal::UpdateMail(const std::string& id, MailGoogleInfo::Status status) {
    auto found = std::ranges::find(listMailLocal.mails, id, &MailGoogleInfo::id);
    if (found != listMailLocal.mails.end()) found->status = status;
    Store();
}

void AutoLoadMailToLocal::Read() {
    if (!protocol::ReadText(Preferences::Get(mailKey, ""), listMailLocal)) listMailLocal = {};
}

void AutoLoadMailToLocal::Store() const {
    Preferences::Set(mailKey, WriteRecord(listMailLocal).Write());
    Preferences::SaveSoon();
}

COMPONENT(AutoLoadMailToLocal)
