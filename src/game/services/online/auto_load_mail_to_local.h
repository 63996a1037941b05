#pragma once

#include "backend/protocol.h"
#include "game/core/singleton.h"

// A letter from the operator. It holds only text.
struct MailGoogleInfo {
    enum class Status { New, Read, Deleted };

    std::string id;
    std::string content;   // empty once deleted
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

// The player's mail, kept in the preferences, with a list for each account. After the login it takes the new rows of the
// mail sheet. Deleted letters stay in the list, so that they don't come back.
class AutoLoadMailToLocal : public TSingleton<AutoLoadMailToLocal> {
public:
    const MailGoogleInfos& ListMailLocal() const { return listMailLocal; }
    void AddNewMail(const std::string& id, const std::string& content);   // does nothing if the id is known
    void UpdateMail(const std::string& id, MailGoogleInfo::Status status);
    // Puts the letters of the previous account away, and takes out those of the current one. Both are account keys.
    static void ChangeAccount(const std::string& previous, const std::string& current);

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
