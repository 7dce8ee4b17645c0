#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/WaffleDraw/KenoGemModel.h"
#include "Game/LiveEvents/WaffleDraw/KenoPopupConfigs.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"

namespace Hostside {
class Animator;
class Label;
}

namespace Tarrowby {

class PlayerIconComponent;
class RewardHolderView;
class SpriteRendererFader;
class StandardizedMultiplierProgressionBarView;

// The base class of the Waffle Draw's popups. They don't open without the event, and can lead on to the next popup.
template <std::derived_from<EventPopupConfig> TConfig>
class KenoPopup : public EventPopupOf<KenoGemModel, TConfig>, public IPopUpDataSource {
    using Base = EventPopupOf<KenoGemModel, TConfig>;

public:
    static void Describe(TypeDescription<KenoPopup> type) { type.template Base<Base>(); }

protected:
    KenoGemModel *Keno() const { return this->EventModel(); }

    template <typename TNext>
    std::shared_ptr<TNext> ConfigFor() const {
        const auto config = std::make_shared<TNext>();
        config->ID = this->EventId();
        config->usePooling = false;
        return config;
    }
    // Opens the next popup when this one closes.
    template <typename TNext>
    void GoOnTo() const {
        Norvex::Services::Popup()->SetNextPopup(ConfigFor<TNext>());
    }
    void GoOnToJackpot(const KenoGemModel::JackpotWinners &winners, bool wonJackpot) const {
        const auto config = ConfigFor<KenoJackpotPopupConfig>();
        config->JackpotWinners = winners;
        config->WonJackpot = wonJackpot;
        Norvex::Services::Popup()->SetNextPopup(config);
    }
};

// Hides the view if there is no jackpot.
void ShowKenoJackpotReward(const KenoGemModel &model, RewardHolderView &view);

// The start popup, in which a crier invites the player to the draw.
class KenoStartPopup final : public KenoPopup<KenoStartPopupConfig> {
public:
    void OnContinueButton();
    void Close() override;
    std::string GetPopupCd(std::string_view) const override { return "VoridIzevur_Ui_StartPopup"; }

    static void Describe(TypeDescription<KenoStartPopup> type);

protected:
    void Initialize() override;

private:
    Ref<ScriptableEventPopupConfig<>> mainPopupConfig;
    Ref<RewardHolderView> jackpotReward;
    Ref<Animator> redRuloAnimator;
    // Fades the crier, who is made of sprites, since the popup's own fading doesn't affect them.
    Ref<SpriteRendererFader> redRuloFader;
};

class KenoInfoPopup final : public KenoPopup<KenoInfoPopupConfig> {
public:
    std::string GetPopupCd(std::string_view) const override { return "VoridIzevur_Ui_InfoPopup"; }

    static void Describe(TypeDescription<KenoInfoPopup> type);

protected:
    void Initialize() override;

private:
    Ref<StandardizedMultiplierProgressionBarView> multiplierBar;
    Ref<Label> infoText2;
};

// Shown after the drawing: the players who have all numbers, the player himself first.
class KenoJackpotPopup final : public KenoPopup<KenoJackpotPopupConfig> {
public:
    static constexpr std::string_view CONGRATS_KEY_1 = "voridizevur_congratsWinner_1";
    static constexpr std::string_view CONGRATS_KEY_X = "voridizevur_congratsWinner_x";
    static constexpr std::string_view WINNER_KEY_1 = "voridizevur_jackpotWinner_1";
    static constexpr std::string_view WINNER_KEY_X = "voridizevur_jackpotWinner_x";
    static constexpr std::string_view RESULTS_KEY = "voridizevur_jackpot_checkResults";

    void Close() override;
    std::string GetPopupCd(std::string_view) const override { return "VoridIzevur_Ui_JackpotPopup"; }

    static void Describe(TypeDescription<KenoJackpotPopup> type);

protected:
    void Initialize() override;

private:
    // Returns how many are shown.
    size_t SetupJackpotWinnerIcons();
    void CleanupPlayerIcons(size_t startingIndex) const;

    Ref<RewardHolderView> jackpotReward;
    std::vector<Ref<PlayerIconComponent>> playerIcons;
    Ref<Label> congratsText, winnersText, bottomText;
    // Shown if there are more winners than places.
    Ref<SceneObject> andMoreUI;
};

}
