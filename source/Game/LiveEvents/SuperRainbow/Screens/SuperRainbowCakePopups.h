#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/SuperRainbow/SuperRainbowCakePopupConfigs.h"
#include "Game/LiveEvents/SuperRainbow/SuperRainbowCakeQuestModel.h"

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class CanvasGroup;
}

// The super rainbow's popups: one explains the portal, one tells that it has opened, and one shows how it opens or
// closes.
namespace Tarrowby {

class StandardizedQuestTimeLeft;

// The base class of the super rainbow's popups. Without an event id, a popup shows the first super rainbow.
template <std::derived_from<EventPopupConfig> TConfig>
class SuperRainbowCakePopup : public BaseEventPopup<TConfig>, public IPopUpDataSource {
public:
    static void Describe(TypeDescription<SuperRainbowCakePopup> type) { type.template Base<BaseEventPopup<TConfig>>(); }

protected:
    Norvex::IEventModel *GetEventById(const std::string &id) const override;
    // Null once the event has gone.
    SuperRainbowCakeQuestModel *EventModel() const { return dynamic_cast<SuperRainbowCakeQuestModel *>(this->Model()); }
};

// The base class of the popups that explain the portal and tell that it has opened.
template <std::derived_from<EventPopupConfig> TConfig>
class SuperRainbowCakeBasePopup : public SuperRainbowCakePopup<TConfig> {
public:
    static constexpr std::string_view DESCRIPTION_TIMED_KEY = "src_unlock_top_timed";
    static constexpr std::string_view DESCRIPTION_EVERGREEN_KEY = "src_unlock_top";

    std::string GetPopupCd(std::string_view) const override { return "SuperRainbowCake_Ui_InfoScreen_Variant"; }
    void OnHideComplete() override;

    static void Describe(TypeDescription<SuperRainbowCakeBasePopup> type);

protected:
    void Initialize() override;

private:
    Ref<Label> descriptionText;
    Ref<SceneObject> freeCakeText;
    Ref<StandardizedQuestTimeLeft> timerView;
};

// Explains the event. Its progress bar is an example that lacks one win. Showing this popup completes the event's
// tutorial.
class SuperRainbowCakeInfoPopup final : public SuperRainbowCakeBasePopup<SuperRainbowCakeInfoPopupConfig> {
public:
    static constexpr std::string_view WIN_LEVELS_KEY = "dailyspecials_levels";

    void OnShowComplete() override;
    void Close() override;
    std::string GetPopupCd(std::string_view) const override;

    static void Describe(TypeDescription<SuperRainbowCakeInfoPopup> type);

protected:
    void Initialize() override;

private:
    void PlayClip(const Ref<AnimationClip> &clip) const;

    Ref<Label> levelsText;
    Ref<Label> progressBarText;
    Ref<ClipPlayer> infoAnim;
    Ref<AnimationClip> infoAnimClipLoop;
    Ref<AnimationClip> infoAnimClipOff;
};

// Tells that the event's portal has opened. When the popup closes, its picture flies towards the map's play button.
class SuperRainbowCakeUnlockPopup final : public SuperRainbowCakeBasePopup<SuperRainbowCakeUnlockPopupConfig> {
public:
    static constexpr std::string_view TWEEN_TRIGGER = "HideTween";
    static constexpr std::string_view NO_TWEEN_TRIGGER = "HideNoTween";
    static constexpr std::string_view DESCRIPTION_FREE_CAKE_KEY = "src_unlock_bottom";

    void Display() override;
    void Close() override;
    std::string GetPopupCd(std::string_view) const override { return "SuperRainbowCake_Ui_Start_Variant"; }

    static void Describe(TypeDescription<SuperRainbowCakeUnlockPopup> type);

protected:
    void Initialize() override;

private:
    Routine FlyOff();

    Ref<Label> descriptionText2;
    Ref<Transform> tweenTarget;
    Ref<Transform> tweenEndTarget;
    Ref<CanvasGroup> vfxCanvasGroup;
    float tweenDuration = 1;

    // The cake's position before it flew off. It is put back there when the popup is displayed again.
    std::optional<Vector3> home;
};

// Shows only how the portal opens or closes.
class SuperRainbowCakePortalPopup final : public SuperRainbowCakePopup<SuperRainbowCakePortalPopupConfig> {
public:
    static constexpr std::string_view PORTAL_OPEN_TRIGGER = "ShowPortalOpen";
    static constexpr std::string_view PORTAL_CLOSE_TRIGGER = "ShowPortalClose";

    void Display() override;
    void OnShowComplete() override;
    std::string GetPopupCd(std::string_view) const override {
        return "SuperRainbowCake_Ui_PortalClosingCompleteAnimationPopup";
    }

    static void Describe(TypeDescription<SuperRainbowCakePortalPopup> type);

protected:
    void Initialize() override;
};

}
