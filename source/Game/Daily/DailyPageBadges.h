#pragma once

#include "Game/Daily/AbstractDailyPageBadge.h"
#include "Game/Daily/DailyRewardThemeDataAccessor.h"
#include "Game/Themes/ThemedImage.h"

#include "Hostside/Canvas/Selectable.h"

namespace Hostside {
class ClipPlayer;
class Label;
}

// The badges on the map's daily page. A tap opens the popup of the feature; when that closes, the badge is refreshed.
namespace Tarrowby {

class DailyRewardTimeLeftView;

class DailyRewardDailyPageBadge final : public AbstractDailyPageBadge {
public:
    bool ShouldActivate() const override;
    void Setup() override;
    void Cleanup() override;
    void RefreshDisplay() override;
    void Show() override;

    static void Describe(TypeDescription<DailyRewardDailyPageBadge> type);

private:
    ThemedImage backgroundThemedImage;
    Ref<Label> titleText;
    Ref<DailyRewardTimeLeftView> dailyRewardTimeLeftView;
    Ref<SceneObject> doubleBadge;

    DailyRewardThemeDataAccessor theme;
};

// The badge of the older wheel: free once a day, then for coins.
class DailySpinnerBadge final : public AbstractDailyPageBadge {
public:
    static constexpr std::string_view SPIN_KEY = "daily_spinner_spin_coin_button";

    bool ShouldActivate() const override;
    void Setup() override;
    void Cleanup() override;
    void RefreshDisplay() override { RefreshAvailabilityState(); }
    void Show() override;

    static void Describe(TypeDescription<DailySpinnerBadge> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void RefreshAvailabilityState();
    void OnSecond();
    void SetSpinEnabled(bool isSpinEnabled);
    void UpdateTimerContainer();

    Ref<ClipPlayer> spinAnimation;
    Ref<Label> spinCostText;
    Ref<Button> ctaButton;
    Ref<SceneObject> disabledOverlay;
    Ref<Label> timerText;
    Ref<SceneObject> timerContainer;

    // The state that was last set; empty before the first time.
    std::optional<bool> badgeEnabled;
};

// The badge of a returning player's gifts.
class LapsedPlayerV2DailyPageBadge final : public AbstractDailyPageBadge {
public:
    bool ShouldActivate() const override;
    void Setup() override;
    void Cleanup() override;
    // Hides the badge if there are no gifts.
    void RefreshDisplay() override;
    void Show() override;

    static void Describe(TypeDescription<LapsedPlayerV2DailyPageBadge> type);

private:
    Ref<Label> timerText;
    Ref<SceneObject> timerObj;
    std::string timerTextKey = "lapsedv2_eventscreen_gifttimer";
};

// The badge of the newer wheel. Shows a free spin, or the time until the next one.
class DailySpinnerV2DailyPageBadge final : public AbstractDailyPageBadge {
public:
    bool ShouldActivate() const override;
    void Setup() override;
    void Cleanup() override;
    void RefreshDisplay() override;
    void Show() override;
    void OnSpinButton() { Show(); }

    static void Describe(TypeDescription<DailySpinnerV2DailyPageBadge> type);

private:
    void OnSecond();

    Ref<Label> buttonText;
    Ref<SceneObject> freeSpinPip;
    Ref<Label> timerText;
    Ref<SceneObject> timerContainer;
    Ref<SceneObject> timerBanner;
    std::string freeSpinKey = "all_free_spin";
    std::string spinKey = "all_spin";
};

}
