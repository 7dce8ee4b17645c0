#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

class UnlimitedBoosterTextUpdater;

// The row of one booster: its icon, and how long it is still free.
class UnlimitedBoostersPopupPanel final : public Component {
public:
    // The id of the booster's timebox, which is also the key of its reward.
    const std::string &TimeboxID() const { return timeboxID; }
    void UpdateInfo();

    static void Describe(TypeDescription<UnlimitedBoostersPopupPanel> type);

protected:
    void OnCreated() override;

private:
    Ref<Image> boosterImage;
    Ref<UnlimitedBoosterTextUpdater> textUpdater;
    std::string timeboxID;

    LatestSprite icon;
};

using UnlimitedBoostersPopupConfig = PlainEventPopupConfig<CanvasViewType::UNLIMITED_BOOSTERS>;

// Lists the boosters that are free at the moment, and follows as they begin and end. A second page explains them.
class UnlimitedBoostersPopup final : public BasePopup<UnlimitedBoostersPopupConfig> {
public:
    void ShowInfo() { ShowPage(*infoView, *boostersView); }
    void HideInfo() { ShowPage(*boostersView, *infoView); }

    void ShowView() override;
    void Hide(Action onHideComplete = {}) override;
    void BindComponents() override;

    static void Describe(TypeDescription<UnlimitedBoostersPopup> type);

private:
    static void ShowPage(CanvasGroup &shown, CanvasGroup &hidden);
    void TimeboxEventStateChangeHandler();
    void SetScrollRect();

    Ref<CanvasGroup> boostersView;
    Ref<CanvasGroup> infoView;
    // The popup shows the panels of running boosters in the reverse order of this list.
    std::vector<Ref<UnlimitedBoostersPopupPanel>> popupPanels;
    Ref<Image> scrollRectBGImage;
    Ref<ScrollView> scrollRect;
    Ref<Image> scrollbarImage;
    // Shown in place of an empty list; may be null.
    Ref<SceneObject> emptyNotice;
    int32_t maxBoostersBeforeShowScrollRect = 3;

    int32_t numActivePanels = 0;
    Norvex::BusHandlers handlers;
};

}
