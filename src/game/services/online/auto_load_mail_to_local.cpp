#include "game/services/online/auto_load_mail_to_local.h"

#include <ranges>

#include "game/core/app_settings.h"
#include "game/core/format_text.h"
#include "game/core/utils_read_csv.h"
#include "game/data/config/rows.h"
#include "game/data/static.h"
#include "game/services/online/my_play_fab_manager.h"
#include "platform/base/utf8.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"

namespace {

constexpr size_t maxSize = 256 << 10, maxSizeAway = 24 << 10;   // bytes of all letters, as every save writes them
constexpr size_t maxTextsAway = 8 << 10;                        // bytes of their texts
constexpr size_t maxLetterSize = 16 << 10;                      // bytes; longer ones take too long to lay out
constexpr size_t maxRows = 2000;                                // as many letters as an operator can publish
constexpr float timeout = 7;                                    // s
constexpr size_t idCell = 0, playerCell = 1, contentCell = 3;   // the sheet's columns

std::string Shortened(const std::string& text) {
    size_t end = 0;
    while (end < std::min(text.size(), maxLetterSize)) DecodeUtf8(text, end);
    return text.substr(0, end);
}

MailGoogleInfos Parse(const std::string& stored) {
    MailGoogleInfos letters;
    if (!protocol::ReadText(stored, letters)) return {};
    for (MailGoogleInfo& mail : letters.mails) {
        // Older games stored longer texts, and those of deleted letters.
        mail.content = mail.status == MailGoogleInfo::Status::Deleted ? "" : Shortened(mail.content);
    }
    return letters;
}

}   // namespace

bool MailGoogleInfos::IsHasNewMail() const {
    return std::ranges::count(mails, MailGoogleInfo::Status::New, &MailGoogleInfo::status) > 0;
}

void MailGoogleInfos::KeepNewest(size_t bytes) {
    constexpr size_t recordSize = 70;   // bytes of JSON text around the id and the content
    auto first = mails.end();
    for (; first != mails.begin(); --first) {
        const size_t size = std::prev(first)->id.size() + std::prev(first)->content.size() + recordSize;
        if (size > bytes) break;
        bytes -= size;
    }
    mails.erase(mails.begin(), first);
}

void AutoLoadMailToLocal::OnCreate() {
    TSingleton::OnCreate();
    Read();
}

std::string AutoLoadMailToLocal::PutAway(const std::string& stored) {
    MailGoogleInfos letters = Parse(stored);
    size_t room = maxTextsAway;
    for (MailGoogleInfo& mail : std::views::reverse(letters.mails)) {
        if (mail.content.size() > room) mail.content.clear();   // the service may still have it
        room -= mail.content.size();
    }
    // Read again from the service, as new ones.
    std::erase_if(letters.mails, [](const MailGoogleInfo& mail) {
        return mail.status == MailGoogleInfo::Status::New && mail.content.empty();
    });
    letters.KeepNewest(maxSizeAway);
    return WriteRecord(letters).Write();
}

void AutoLoadMailToLocal::OnAccountChange() {
    Read();
    StopCoroutines();
    Start();
}

Coroutine AutoLoadMailToLocal::LoadDataFromGoogleSheet() {
    co_await Until{MyPlayFabManager::IsLoggedOnPlayFab};
    const std::string& address = AppSettings::Instance().mailSheet;
    WebRequest request = Web::Get(FormatText(address, {UrlEncode(AndroidSheetId), UrlEncode(GridIdSmall)}), timeout);
    co_await request;
    if (!request.Response().succeeded) co_return LogDebug("Error: " + request.Response().text);
    const auto rows = UtilsReadCSV::ReadCSV(request.Response().text, ',');
    for (size_t index = 1; index < std::min(rows.size(), maxRows + 1); ++index) {
        const std::vector<std::string>& cells = rows[index];
        if (cells.size() > contentCell && cells[playerCell] == MyPlayFabManager::AccountId())
            Add(cells[idCell], cells[contentCell]);
    }
    Store();
}

void AutoLoadMailToLocal::AddNewMail(const std::string& id, const std::string& content) {
    Add(id, content);
    Store();
}

void AutoLoadMailToLocal::Add(const std::string& id, const std::string& content) {
    if (MailGoogleInfo* known = FindRow(listMailLocal.mails, &MailGoogleInfo::id, id)) {
        if (known->content.empty() && known->status != MailGoogleInfo::Status::Deleted)
            known->content = Shortened(content);
        return;
    }
    std::tm today = Static::CurrentDate();
    std::string date = FormatText("{0:00}/{1:00}/{2}", {today.tm_mday, today.tm_mon + 1, today.tm_year + 1900});
    listMailLocal.mails.push_back({.id = id, .content = Shortened(content), .date = date});
}

void AutoLoadMailToLocal::UpdateMail(const std::string& id, MailGoogleInfo::Status status) {
    if (MailGoogleInfo* mail = FindRow(listMailLocal.mails, &MailGoogleInfo::id, id)) {
        mail->status = status;
        if (status == MailGoogleInfo::Status::Deleted) mail->content.clear();
    }
    Store();
}

void AutoLoadMailToLocal::Read() { listMailLocal = Parse(Preferences::Get(preferenceKey, "")); }

void AutoLoadMailToLocal::Store() {
    listMailLocal.KeepNewest(maxSize);
    Preferences::Set(preferenceKey, WriteRecord(listMailLocal).Write());
    Preferences::SaveSoon();
}

COMPONENT(AutoLoadMailToLocal)
