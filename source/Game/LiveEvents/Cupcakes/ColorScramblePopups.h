#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/Cupcakes/ColorScrambleGemModel.h"
#include "Game/LiveEvents/Cupcakes/ColorScramblePopupConfigs.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class SimpleTimer;

// The base class of the Cupcake Window's popups. They don't open without the event.
template <std::derived_from<EventPopupConfig> TConfig>
class ColorScramblePopup : public EventPopupOf<ColorScrambleGemModel, TConfig>, public IPopUpDataSource {
    using Base = EventPopupOf<ColorScrambleGemModel, TConfig>;

public:
    static void Describe(TypeDescription<ColorScramblePopup> type) { type.template Base<Base>(); }

protected:
    ColorScrambleGemModel *GemModel() const { return this->EventModel(); }
};

// A popup with a button that leads to the main popup.
template <std::derived_from<EventPopupConfig> TConfig>
class ColorScrambleLeadingPopup : public ColorScramblePopup<TConfig> {
public:
    void OnContinueButtonClicked() {
        Norvex::Services::Popup()->SetNextPopup(mainPopupConfig->InstanceFor(this->EventId()));
        this->Close();
    }
    static void Describe(TypeDescription<ColorScrambleLeadingPopup> type) {
        type.template Base<ColorScramblePopup<TConfig>>()
            .template Field<&ColorScrambleLeadingPopup::mainPopupConfig>("mainPopupConfig")
            .template Method<&ColorScrambleLeadingPopup::OnContinueButtonClicked>("OnContinueButtonClicked");
    }

private:
    Ref<ScriptableEventPopupConfig<>> mainPopupConfig;
};

class ColorScrambleStartPopup final : public ColorScrambleLeadingPopup<ColorScrambleStartPopupConfig> {
public:
    std::string GetPopupCd(std::string_view) const override { return "Rovoda Zazoziv_Ui_StartPopup"; }
    static void Describe(TypeDescription<ColorScrambleStartPopup> type);

protected:
    void Initialize() override { GemModel()->MarkStartPopupSeen(); }
};

class ColorScrambleInfoPopup final : public ColorScramblePopup<ColorScrambleInfoPopupConfig> {
public:
    std::string GetPopupCd(std::string_view) const override { return "Rovoda Zazoziv_Ui_InfoPopup"; }
    static void Describe(TypeDescription<ColorScrambleInfoPopup> type);
};

// Shows what a won level brings with the bonus and without it, and how long the bonus still lasts.
class ColorScrambleBonusUIComponent final : public Component {
public:
    void Setup(ColorScrambleGemModel *gemModel);
    void OnSecond();
    void Cleanup();

    static void Describe(TypeDescription<ColorScrambleBonusUIComponent> type);

private:
    Ref<SceneObject> anyWinContainer;
    Ref<Label> anyWinDefaultText, anyWinBonusText;
    Ref<SceneObject> firstWinContainer;
    Ref<Label> firstWinDefaultText, firstWinBonusText;
    Ref<SimpleTimer> timer;

    Ref<ColorScrambleGemModel> model;
};

// Opening this popup activates the timed bonus that is on offer.
class ColorScrambleBonusPopup final : public ColorScrambleLeadingPopup<ColorScrambleBonusPopupConfig> {
public:
    void OnHideComplete() override;
    std::string GetPopupCd(std::string_view) const override { return "Rovoda Zazoziv_Ui_BonusPopup"; }
    static void Describe(TypeDescription<ColorScrambleBonusPopup> type);

protected:
    bool Setup() override;

private:
    Ref<ColorScrambleBonusUIComponent> bonusUI;
};

// Offers the tokens that the player lacks for one last guess, for coins or for an advert.
class ColorScrambleLastChanceTokenPopup final : public ColorScramblePopup<ColorScrambleLastChanceTokenPopupConfig> {
public:
    void OnCoinButtonClicked();
    void OnAdButtonClicked();
    bool TryAwardTokens();
    std::string GetPopupCd(std::string_view) const override { return "Rovoda Zazoziv_Ui_AdPopup"; }

    static void Describe(TypeDescription<ColorScrambleLastChanceTokenPopup> type);

protected:
    void Initialize() override;

private:
    void SavePayment();
    void TellPurchase() const;

    Ref<Label> tokenRewardText, coinCostText, soloCoinCostText;
    Ref<SceneObject> adButtonLayout, noAdButtonLayout;
    Ref<Label> playOnText, descriptionText;
    std::string adDescription, noAdDescription;

    // True after the player's choice, so that further taps are ignored while the popup moves out.
    bool isAnswered = false;
};

}
