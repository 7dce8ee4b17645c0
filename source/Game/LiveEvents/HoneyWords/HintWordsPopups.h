#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/HoneyWords/HintWordsPopupConfigs.h"
#include "Game/LiveEvents/HoneyWords/HintWordsQuestModel.h"
#include "Game/LiveEvents/HoneyWords/HintWordsViewParts.h"

namespace Tarrowby {

class RequestPlayLevelPopupComponent;
class SimpleTimer;

// The base class of the word event's popups. They don't open without the event.
template <std::derived_from<EventPopupConfig> TConfig>
class HintWordsPopup : public EventPopupOf<HintWordsQuestModel, TConfig> {
    using Base = EventPopupOf<HintWordsQuestModel, TConfig>;

public:
    static void Describe(TypeDescription<HintWordsPopup> type) { type.template Base<Base>(); }

protected:
    HintWordsQuestModel *Words() const { return this->EventModel(); }
    template <typename T>
    std::shared_ptr<T> OfThisEvent() const {
        const auto config = std::make_shared<T>();
        config->ID = this->EventId();
        return config;
    }
};

// Begins the event, and leads on to the game; beginners see the explanation first.
class HintWordsStartPopup final : public HintWordsPopup<HintWordsStartPopupConfig> {
public:
    void OnShowComplete() override;
    void BindComponents() override;
    void UnbindComponents() override;

    void OnPlayClicked();
    void OnCloseClock() { Close(); }

    static void Describe(TypeDescription<HintWordsStartPopup> type);

protected:
    void Initialize() override;

private:
    void BeeIdleTween() const;

    Ref<HintWordsTimeView> hintWordsTimeView;
    Ref<Label> titleText, signPostText, bodyText, ctaText;
    Ref<RectTransform> beeRectTransform1, beeRectTransform2;
};

class HintWordsInfoPopup final : public HintWordsPopup<HintWordsInfoPopupConfig> {
public:
    void Close() override;

    static void Describe(TypeDescription<HintWordsInfoPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> titleText, step1Text, step2Text, step3Text, bottomStepText, ctaText;
    // Shows which wins count. anyWinSprite is used if all wins count.
    Ref<Image> flagImage;
    Ref<Sprite> anyWinSprite;
};

// Shows a timed bonus, which only takes effect once this popup has been opened.
class HintWordsBonusPopup final : public HintWordsPopup<HintWordsBonusPopupConfig>, public IPopUpDataSource {
public:
    void Close() override;
    void OnHideComplete() override;
    void OnPlayButton();

    std::string GetPopupCd(std::string_view) const override { return "Hintwords_timed_bonus"; }

    static void Describe(TypeDescription<HintWordsBonusPopup> type);

protected:
    bool Setup() override;

private:
    void OnSecond();

    Ref<HintWordsBonusView> anyAttemptView, firstAttemptView;
    Ref<RequestPlayLevelPopupComponent> playLevelPopupComponent;
    Ref<SimpleTimer> timer;

    bool affirmative = false;
};

// Tells that the day's words are found, or that their time is over.
class HintWordsEndPopup final : public HintWordsPopup<HintWordsEndPopupConfig> {
public:
    void ContinueClick() { Close(); }
    void CloseClick() { Close(); }

    static void Describe(TypeDescription<HintWordsEndPopup> type);

protected:
    void Initialize() override;

private:
    Ref<Label> descriptionText, timeText, ctaText;
    Ref<Transform> panelTarget;
    Ref<SceneObject> endPanel, completePanel;
};

}
