#pragma once

#include "backend/protocol.h"
#include "game/core/singleton.h"

// A letter from the operator. It holds only text.
struct MailGoogleInfo {
    enum class Status { New, Read, Deleted };

    std::string id;
    std::string content;   // empty once deleted; may be until it is read again after another account was in use
    Status status = Status::New;
    std::string date;   // the day on which it reached this device
    RECORD(id, content, status, date)
};

struct MailGoogleInfos {
    BULK std::vector<MailGoogleInfo> mails;   // in order of arrival

    bool IsHasNewMail() const;
    // Forgets the oldest ones, so that the rest need no more than this in the preferences.
    void KeepNewest(size_t bytes);
    RECORD(mails)
};

// The account's mail, kept in the preferences. After the login it takes the new rows of the mail sheet. Deleted letters
// stay in the list, so that they don't come back.
class AutoLoadMailToLocal : public TSingleton<AutoLoadMailToLocal> {
public:
    static constexpr const char* preferenceKey = "MailGoogleInfos";

    const MailGoogleInfos& ListMailLocal() const { return listMailLocal; }
    void AddNewMail(const std::string& id, const std::string& content);   // does nothing if the id is known
    void UpdateMail(const std::string& id, MailGoogleInfo::Status status);
    // The stored letters of an account that isn't in use: which ones have been read or deleted, and the newest texts.
    static std::string PutAway(const std::string& stored);
    // The preferences now hold another account's letters.
    void OnAccountChange();

    void OnCreate() override;
    void Start() override { StartCoroutine(LoadDataFromGoogleSheet()); }

private:
    Coroutine LoadDataFromGoogleSheet();
    void Add(const std::string& id, const std::string& content);
    void Read();
    void Store();

    std::string AndroidSheetId, GridIdSmall = "0";
    MailGoogleInfos listMailLocal;
    PROPERTIES(TSingleton<AutoLoadMailToLocal>, AndroidSheetId, GridIdSmall)
};
