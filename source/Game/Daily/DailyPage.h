#pragma once

#include "Game/Daily/AbstractDailyPageBadge.h"
#include "Game/Map/Screen/IslandCanvasPaging.h"
#include "Game/Store/IOfferViews.h"

#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

// The page beside the map with what comes every day, and its tab.
namespace Tarrowby {

// The daily page. Without a connection, or with a clock that can't be trusted, it only says so.
class IslandCanvasV2DailyPage final : public NavigationPageCanvasView {
public:
    void ShowView() override;
    void ScrollIntoView(const NavigationContext &context) override;
    void ScrolledOutOfView() override;
    void RefreshBadgesDisplay();

    static void Describe(TypeDescription<IslandCanvasV2DailyPage> type);

private:
    void OnLateUpdate() override;
    void OnSecond();
    void ShowContent();
    void ShowTrouble();
    void SayTrouble();

    std::vector<Ref<AbstractDailyPageBadge>> dailyPageBadges;
    Ref<SceneObject> noContentMessage;
    Ref<Label> noContentMessageText;
    Ref<SceneObject> noConnectionMessage;
    Ref<Label> noConnectionMessageText;
    Ref<IOfferContainerComponent> offerContainerComponent;
    // A scene that fills the rest of the page when there are few badges.
    Ref<SceneObject> scene;
    // Since when the daily features can't be reached, by the monotonic clock.
    std::optional<TimeSpan> outOfReachSince;
};

// The tab of the daily page. A pip says that something can be claimed. A player who has not opened the page for days is
// also reminded by a bubble, a few times.
class IslandCanvasV2DailyButton final : public IslandCanvasV2NavigatorButton {
public:
    void Bind() override;
    void Unbind() override;
    void RefreshNotificationPipState() override;
    void SetNavButtonSelected(bool selected, bool animate) override;
    void SetTopUIEnabled(bool enabled) { topUIContainer->SetActive(enabled); }

    static void Describe(TypeDescription<IslandCanvasV2DailyButton> type);

private:
    void OnSecond() { RefreshNotificationPipState(); }
    void ShowReminder(bool isDue);
    void Sparkle(bool does) const;

    Ref<SceneObject> reminderTooltipObject;
    Ref<SceneObject> topUIContainer;
    // Shown for a free spin.
    Ref<ParticleSystem> sparklePfx;
};

}
