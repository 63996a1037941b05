/*
 * Asks for a pilot's name and password, sends them to log on, and reports through a callback
 * whether the account got linked. Open stores the callback and shows the popup; Submit checks the
 * input, locks the form and sends the request. A failure unlocks the form again, while a success
 * leaves it locked until the cloud save has been read. Both Cancel and success end in Finish,
 * which closes the popup and hands out the result.
 */
#include "game/core/out_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/services/online/avatar.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/sync_data_manager.h"
#include "game/services/upcalls.h"
#include "game/ui/screen_preview.h"
#include "game/ui/singleton_layer.h"
#include "platform/base/random.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/button.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/input_field.h"
#include "platform/ui/toggle.h"

namespace {

// Gives a text key for ShowMessage to translate. The default takes in every other code, so a new
// error code still gets a message, though a general one.
const char* ReasonOf(protocol::ErrorCode code) {
    using enum protocol::ErrorCode;
    switch (code) {
        case NameTaken: return "txt_pilot_name_taken";
        case WrongPassword: return "txt_pilot_wrong_password";
        case TooOften: return "txt_pilot_too_often";
        case AccountHasPilot: return "txt_pilot_already_linked";
        default: return "Cannot connect to server. Please try again later!";
    }
}

// Cuts spaces only, not tabs. For "  Bo " the first letter is at 2 and the last at 3, so it takes
// 3 - 2 + 1 = 2 characters. Text of nothing but spaces needs the early exit, since substr throws
// on a start of npos.
std::string Trimmed(const std::string& text) {
    size_t first = text.find_first_not_of(' ');
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

}   // namespace

// Creates a pilot account or signs in to one, and links it. It stays open after a failure and says why.
class PilotAccountDialog : public SingletonLayer<PilotAccountDialog> {
public:
    // Without an instance the caller still gets its answer, at once and as false.
    static void Open(std::function<void(bool isLinked)> done) {
        PilotAccountDialog* dialog = GetInstance();
        if (!dialog) return done(false);
        dialog->done = std::move(done);
        dialog->Show(LAYER_TYPE::POPUP);
    }

    void OnCreate() override {
        SingletonLayer::OnCreate();
        nameField->maxLength = protocol::maxNameLength;
        passwordField->maxLength = protocol::maxPasswordLength / 4;   // a character has up to four bytes
        nameField->onSubmit = [this] { passwordField->BeginTyping(); };
        passwordField->onSubmit = [this] { Submit(); };
        avatarIndex = Random::cosmetic.Int(0, protocol::avatarCount);
        ShowAvatar(*avatar, ChosenAvatar());
        ShowMode();
    }

    // Also replaces a refusal left from the other mode, as the hint and the error share one text.
    void ShowMode() {
        const bool isNew = newPilot->IsOn();
        avatarPicker->SetActive(isNew);
        submitLabel->text = UILocalization::GetLocalizedValue(isNew ? "btn_pilot_create" : "txt_pilot_sign_in");
        ShowMessage(isNew ? "txt_pilot_no_recovery" : "txt_pilot_sign_in_hint", noteColor);
    }

    void ChangeAvatar(int step) {
        // Adding the count first keeps the sum from going negative: a step of -1 from index 0
        // gives the last avatar. This holds for steps down to minus the count.
        avatarIndex = (avatarIndex + step + protocol::avatarCount) % protocol::avatarCount;
        ShowAvatar(*avatar, ChosenAvatar());
        avatar->GetNode()->SetLocalScale(0.8f);
        TweenLocalScale(avatar->GetNode(), 1, 0.2f, {.ease = Ease::OutBack});
    }

    void ShowPassword(bool isShown) {
        passwordField->password = !isShown;
        passwordField->Set(passwordField->Value());
    }

    void Submit() {
        // The password field submits from the keyboard as well, without going through the button,
        // so the check has to be here.
        if (submit->IsBusy()) return;
        // Only the name is trimmed; spaces in a password are part of it.
        protocol::PilotSignIn pilot{Trimmed(nameField->Value()), passwordField->Value(), newPilot->IsOn(),
                                    ChosenAvatar()};
        // Both checks come before SetBusy, so a refusal here leaves the form open for typing.
        if (!protocol::IsValidPilotName(pilot.name, pilot.create)) return Refuse("txt_pilot_bad_name");
        if (pilot.password.size() < protocol::minPasswordLength) return Refuse("txt_pilot_short_password");
        SetBusy(true);
        // The answer may come after the dialog is gone, so the callback holds a Ref and tests it
        // before use.
        MyPlayFabManager::LogOnPlayFabFb(pilot, [self = Ref(this)](const std::optional<protocol::Error>& error) {
            if (!self) return;
            // After a success the form stays busy, which makes Cancel do nothing until FinishLink
            // is through.
            self->SetBusy(!error);
            if (error) self->Refuse(ReasonOf(error->code));
            else self->StartCoroutine(self->FinishLink());
        });
    }

    // Not while waiting: the link would go through without the player knowing.
    void Cancel() {
        if (!submit->IsBusy()) Finish(false);
    }
    bool OnBack() override {
        Cancel();
        return true;
    }

    Toggle *newPilot = nullptr, *signIn = nullptr;

private:
    std::string ChosenAvatar() const { return protocol::AvatarName(avatarIndex + 1); }

    // The button's busy state is also the flag that Submit and Cancel go by, so both parts have to
    // change together.
    void SetBusy(bool isBusy) {
        submit->SetBusy(isBusy);
        form->interactable = !isBusy;
    }

    void ShowMessage(const std::string& key, Color color) {
        message->text = Translate(key);
        message->color = color;
    }

    void Refuse(const std::string& key) {
        ShowMessage(key, errorColor);
        Shake(message->GetNode(), 8, 0.3f);
        if (OutGameSound* sound = OutGameSound::Instance()) sound->PlayEffectUpgrade(false);
    }

    // The player mustn't get into a battle while the question about the cloud save is on its way.
    Coroutine FinishLink() {
        co_await Until{[] { return !SyncDataManager::Instance().IsReading(); }};
        Finish(true);
    }

    void Finish(bool isLinked) {
        // Emptying the member first means that a callback runs once at most. It is called after
        // Close and from a local variable, so it can open this dialog again with a new callback.
        // It may be empty when the dialog was shown without Open, as in the previews.
        auto callback = std::exchange(done, nullptr);
        Close();
        if (callback) callback(isLinked);
    }

    FadingGroup* form = nullptr;
    Node* avatarPicker = nullptr;
    Sprite* avatar = nullptr;
    InputField *nameField = nullptr, *passwordField = nullptr;
    Text *message = nullptr, *submitLabel = nullptr;
    Button* submit = nullptr;
    Color noteColor, errorColor;

    std::function<void(bool)> done;
    int avatarIndex = 0;
    METHODS(ShowMode, ChangeAvatar, ShowPassword, Submit, Cancel)
    PROPERTIES(SingletonLayer, newPilot, signIn, form, avatarPicker, avatar, nameField, passwordField, message,
               submitLabel, submit, noteColor, errorColor)
};
COMPONENT(PilotAccountDialog)

BIND_UPCALL(showPilotDialog, PilotAccountDialog::Open)

static const Node* PreviewRefusedSignIn() {
    // Submits with nothing typed in sign-in mode, so that the preview shows the refusal from the
    // local checks.
    const Node* dialog = PreviewPopup<PilotAccountDialog>();
    PilotAccountDialog::Instance()->signIn->Tap();
    PilotAccountDialog::Instance()->Submit();
    return dialog;
}

SCREEN_PREVIEW(.name = "pilot_account", .open = PreviewPopup<PilotAccountDialog>)
SCREEN_PREVIEW(.name = "pilot_account_refused", .open = PreviewRefusedSignIn)
