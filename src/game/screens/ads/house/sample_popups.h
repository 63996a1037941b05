#pragma once

#include "game/screens/ads/house/base_popup.h"
#include "platform/graphics/text.h"

// Ready-made popups for the house ads' stack, and models for new ones. The game shows none of them. With `overlay` a
// popup lies over those on screen; without, it replaces them.

class MessagePopup : public BasePopup {
public:
    void Show(const std::string& titleText, const std::string& messageText, bool overlay);

private:
    Text *title = nullptr, *message = nullptr;
    PROPERTIES(BasePopup, title, message)
};

class InfoPopup : public SingletonPopup<InfoPopup, MessagePopup> {
    PROPERTIES(SingletonPopup)
};

class ConfirmPopup : public SingletonPopup<ConfirmPopup, MessagePopup> {
public:
    void Show(const std::string& titleText, const std::string& messageText, bool overlay, std::function<void()> onOk);
    void OnOKClick();

private:
    std::function<void()> OnOKClickCallback;
    METHODS(OnOKClick)
    PROPERTIES(SingletonPopup)
};

class QuestionPopup : public SingletonPopup<QuestionPopup, MessagePopup> {
public:
    void Show(const std::string& titleText, const std::string& messageText, bool overlay,
              std::function<void(bool)> onAnswer);
    void OnYesClick() { Answer(true); }
    void OnNoClick() { Answer(false); }

private:
    void Answer(bool yes);

    std::function<void(bool)> OnButtonClickCallback;
    METHODS(OnYesClick, OnNoClick)
    PROPERTIES(SingletonPopup)
};

class ScorePopup : public BasePopup {
public:
    void Show(int score, bool overlay);

private:
    Text* yourScore = nullptr;
    PROPERTIES(BasePopup, yourScore)
};

class WinPopup : public SingletonPopup<WinPopup, ScorePopup> {
    PROPERTIES(SingletonPopup)
};

class LosePopup : public SingletonPopup<LosePopup, ScorePopup> {
    PROPERTIES(SingletonPopup)
};

// A spinner with a message. Only its owner closes it.
class Loader : public SingletonPopup<Loader> {
public:
    void Show(const std::string& messageText, bool overlay);
    bool OnBack() override { return IsShowed(); }

private:
    Text* message = nullptr;
    PROPERTIES(SingletonPopup, message)
};

class ExamplePopup : public SingletonPopup<ExamplePopup> {
public:
    void Show(const std::string& text);

private:
    Text* content = nullptr;
    PROPERTIES(SingletonPopup, content)
};

// The least that a popup needs. A copy replaces the first three parameters with its own.
class TemplatePopup : public SingletonPopup<TemplatePopup> {
public:
    void Show(const auto&, const auto&, const auto&, bool overlay) { BasePopup::Show({.overlay = overlay}); }
    PROPERTIES(SingletonPopup)
};
