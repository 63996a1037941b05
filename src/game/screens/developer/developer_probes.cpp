/*
 * Separate tools for developers: a button that opens a scene or a link, an export of the
 * translations, log samples of time and price handling, and a download with its start and end
 * logged. They share only TestCode::formatDateTime, which the download uses for its two log lines.
 * The components don't depend on each other's order or state.
 */
#include "game/screens/developer/developer_probes.h"

#include <ctime>

#include "game/core/localization_manager.h"
#include "game/services/device/api_utils.h"
#include "platform/io/content.h"
#include "platform/net/web.h"
#include "platform/os/links.h"

void OnClickLoadSomething::OnClick() {
    if (ResourceTypeToLoad == ResourceTypeOption::Web) OpenLink(ResourceToLoad);
    else Scene::LoadScene(ResourceToLoad);
}
COMPONENT(OnClickLoadSomething)

std::string ConvertLanguage::MakeSheet() {
    // The order here is the order of the columns: the header and the tables are both built from
    // it, so they stay aligned.
    const char* languages[] = {"English", "Japanese", "Korean", "Portuguese", "Russian", "Spanish", "Vietnamese"};
    std::string sheet = "Key,Type,Desc";
    std::vector<std::unordered_map<std::string, Localization::LocalizationItem>> tables;
    for (const char* language : languages) {
        sheet.append(",").append(language);
        tables.push_back(Localization::LoadTable(std::string("Data/Localization/") + language));
    }
    Localization::LocalizationData english;
    // English is loaded a second time as a list, because the unordered tables don't keep the
    // file's order. Its items decide the rows, so a key that exists only in another language isn't
    // exported.
    LoadContent("Data/Localization/English", english);
    for (const Localization::LocalizationItem& item : english.items) {
        sheet += "\n" + item.key + ",Text,";
        for (auto& table : tables) {
            // A key that a language lacks gets an empty item from operator[], and so an empty cell
            // that keeps the columns in place.
            std::string text = table[item.key].value;
            // Doubles each quote, as CSV requires inside a quoted cell: say "hi" becomes say
            // ""hi"". The step of 2 passes over the pair; a step of 1 would find the inserted
            // quote's neighbour again and never finish.
            for (size_t pos = 0; (pos = text.find('"', pos)) != std::string::npos; pos += 2) text.insert(pos, 1, '"');
            sheet += ",\"" + text + "\"";
        }
    }
    return sheet;
}

void ConvertLanguage::Fix() { ShareText(MakeSheet()); }
COMPONENT(ConvertLanguage)

void TestCode::Start() {
    // The day is 64 bits wide because the product is in milliseconds: day 20,000 gives
    // 1,728,000,000,000, far beyond an int.
    for (int64_t day : {0, 10'000, 20'000}) {
        Log("day " + std::to_string(day) + ": " + formatDateTime(day * 86'400'000));
    }
}

std::string TestCode::formatDateTime(int64_t milliseconds) {
    std::time_t seconds = milliseconds / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    char text[32];
    return {text, std::strftime(text, sizeof text, "%m/%d/%Y %H:%M", &local)};
}

std::string TestCode::FormatClock(int seconds) {
    if (seconds <= 0) return "";
    // The minutes are split into tens and units to get a leading zero: 754 gives 1, 2 and 34, so
    // "12:34", and 65 gives "01:05". From 100 minutes on the first part has two digits, as in
    // "100:00" for 6000.
    return FormatText("{0}{1}:{2:00}", {seconds / 600, seconds / 60 % 10, seconds % 60});
}

void TestCode::SendEmail() { APIUtils::SendMail("somebody@localhost"); }

void TestCode::TestRegex() {
    std::string prices = "1,99 € / $2.49 / 45.000 ₫";
    // Drops everything but digits, including separators and every byte of the currency signs, so
    // the three prices run together as 19924945000.
    std::erase_if(prices, [](char character) { return character < '0' || character > '9'; });
    Log("___________Result: " + prices);
}
COMPONENT(TestCode)

Coroutine DetectInternetSpeed::Download() {
    constexpr const char* imageUrl = "https://localhost/picture.jpg";
    // std::time counts seconds, and formatDateTime expects milliseconds.
    Log("download begins " + TestCode::formatDateTime(std::time(nullptr) * 1000));
    co_await Web::Get(imageUrl);
    Log("download ends " + TestCode::formatDateTime(std::time(nullptr) * 1000));
}
COMPONENT(DetectInternetSpeed)
