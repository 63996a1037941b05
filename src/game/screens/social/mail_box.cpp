#include "game/screens/social/mail_box.h"

#include "game/screens/settings/customer_support_controller.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/button.h"
#include "platform/ui/popup_transition.h"
#include "platform/ui/scroll_view.h"

using Status = MailGoogleInfo::Status;

// A letter in the list: bright and dotted until it has been read.
class UIMailcell : public Component {
public:
    void Init(const MailGoogleInfo& mail, std::function<void()> onOpen) {
        const bool isNew = mail.status == Status::New;
        background->SetPicture(isNew ? "Menu/Parts/panel" : "Menu/Parts/well");
        imgMail->SetPicture(isNew ? "Menu/Icons/mail" : "Screens/Online/Icons/mail_open");
        notice->SetActive(isNew);
        firstLine->text = mail.content.substr(0, mail.content.find('\n'));
        firstLine->typeface = isNew ? Typeface::Bold : Typeface::Regular;
        txtDate->text = mail.date;
        btnOpenMail->onTap = std::move(onOpen);
    }

private:
    Sprite *background = nullptr, *imgMail = nullptr;
    Node* notice = nullptr;
    Text *firstLine = nullptr, *txtDate = nullptr;
    Button* btnOpenMail = nullptr;
    PROPERTIES(Component, background, imgMail, notice, firstLine, txtDate, btnOpenMail)
};
COMPONENT(UIMailcell)

// Shows a dot while there is unread mail.
class CheckNoticeMail : public Component {
public:
    void OnEnable() override { Update(); }
    void Update() override {
        notice->SetActive(AutoLoadMailToLocal::HasInstance() &&
                          AutoLoadMailToLocal::Instance().ListMailLocal().IsHasNewMail());
    }

private:
    Node* notice = nullptr;
    PROPERTIES(Component, notice)
};
COMPONENT(CheckNoticeMail)

void UIGetMailGoogle::ShowUI() {
    GetNode()->SetActive(false);   // cancels a closing transition
    GetNode()->SetActive(true);
    reader->onClosed = [this] { Reload(); };
    Reload();
}

void UIGetMailGoogle::Reload() {
    std::vector<MailGoogleInfo> mails = AutoLoadMailToLocal::Instance().ListMailLocal().mails;
    std::erase_if(mails, [](const MailGoogleInfo& mail) { return mail.content.empty(); });
    list->fillRow = [this, mails](Node& row, int index) {
        const MailGoogleInfo& mail = mails[static_cast<size_t>(index)];
        row.Get<UIMailcell>()->Init(mail, [this, mail] { reader->Show(mail); });
    };
    list->SetCount(static_cast<int>(mails.size()));
    empty->SetActive(mails.empty());
}

void UIGetMailGoogle::OnClickClose() { GetNode()->Get<PopupTransition>()->Hide(); }

bool UIGetMailGoogle::OnBack() {
    OnClickClose();
    return true;
}

void UIOpenMailGoogle::Show(const MailGoogleInfo& mail) {
    id = mail.id;
    txtMail->text = mail.content;
    GetNode()->SetActive(true);
    txtMail->GetNode()->GetInParents<ScrollView>()->ScrollTo(0, ScrollView::ScrollMode::Instant);
    AutoLoadMailToLocal::Instance().UpdateMail(id, Status::Read);
}

void UIOpenMailGoogle::OnClickDelete() {
    AutoLoadMailToLocal::Instance().UpdateMail(id, Status::Deleted);
    OnClickClose();
}

void UIOpenMailGoogle::OnClickClose() {
    GetNode()->Get<PopupTransition>()->Hide();
    if (onClosed) onClosed();
}

bool UIOpenMailGoogle::OnBack() {
    OnClickClose();
    return true;
}

COMPONENT(UIGetMailGoogle)
COMPONENT(UIOpenMailGoogle)

static void AddSampleMail() {
    AutoLoadMailToLocal& store = AutoLoadMailToLocal::Instance();
    for (const char* id : {"1", "2", "3", "4"}) {
        store.AddNewMail(id,
                         "Hello Juno,\n\nthank you for your message. You were right: boxes opened right after "
                         "midnight did not always arrive. This is fixed now.\n\nGood flight!\nYour support");
    }
    for (const char* id : {"1", "2"}) store.UpdateMail(id, Status::Read);
}

static const Node* PreviewMailList() {
    auto* list = PreviewPopup<PopupContactUs>()->GetInChildren<UIGetMailGoogle>();
    list->ShowUI();
    return list->GetNode();
}

static const Node* PreviewLetter() {
    auto* reader = PreviewMailList()->Parent()->GetInChildren<UIOpenMailGoogle>();
    reader->Show(AutoLoadMailToLocal::Instance().ListMailLocal().mails.front());
    return reader->GetNode();
}

SCREEN_PREVIEW(.name = "mail_list", .prepare = AddSampleMail, .open = PreviewMailList)
SCREEN_PREVIEW(.name = "mail_empty", .open = PreviewMailList)
SCREEN_PREVIEW(.name = "mail_open", .prepare = AddSampleMail, .open = PreviewLetter)
