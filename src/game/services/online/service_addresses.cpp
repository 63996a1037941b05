#include "game/services/online/service_addresses.h"

#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "platform/os/device.h"

namespace {

// Not the server's answer, or a hostile one would choose the flag that the player has on every server.
void AnswerCountry(const Web::Finish& finish) {
    Json answer = Json::MakeObject();
    answer.Set("country", DeviceRegion());
    finish({true, answer.Write()});
}

std::string CsvCell(std::string_view text) {
    std::string cell = "\"";
    for (char character : text) cell.append(character == '"' ? 2 : 1, character);
    return cell + '"';
}

void AnswerMail(Web::Finish finish) {
    MyPlayFabManager::Instance().CheckMail([finish](const auto& mail) {
        if (!mail) return finish({false, "cannot read the mailbox"});
        std::string sheet = "id,player,,text\n";
        for (const auto& [id, text] : *mail)
            sheet += CsvCell(id) + "," + MyPlayFabManager::AccountId() + ",," + CsvCell(text) + "\n";
        finish({true, sheet});
    });
}

// The service knows the sender from the connection, so the form's first field isn't needed.
void AnswerSupport(const std::string& text, Web::Finish finish) {
    auto send = [text, finish] {
        OnlineService::Main().Call(protocol::SendSupport{text}, [finish](const auto& response) {
            finish({!response.error, response.error ? response.error->message : ""});
        });
    };
    MyPlayFabManager::Instance().LogOnPlayFabDevice(
        true, send,
        [finish] {
            finish({false, "not logged in"});
        },
        true);
}

}   // namespace

void AnswerServiceAddress(const std::string& path, const Web::Form& form, Web::Finish finish) {
    if (path == "json") AnswerCountry(finish);
    else if (path == "mail") AnswerMail(std::move(finish));
    else if (path == "support" && form.size() == 2) AnswerSupport(form[1].second, std::move(finish));
    else finish({false, "unknown service address: " + path});
}
