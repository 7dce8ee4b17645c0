#pragma once

#include "Game/Map/Screen/IslandCanvasPaging.h"

// The page beside the map with the player's team, and its tab.
namespace Tarrowby {

// The teams' page. Its content is visible as soon as the player drags towards it, but only kept up to date while this
// page is chosen.
class IslandCanvasV2TeamsPage final : public NavigationPageCanvasView {
public:
    // The page's index among the usual pages.
    static constexpr int TeamsContext = 3;

    void ScrollIntoView(const NavigationContext &context) override;
    void ScrolledOutOfView() override;
    void ScrollTowardView(int index) override;

    static void Describe(TypeDescription<IslandCanvasV2TeamsPage> type);

protected:
    void OnCreated() override;

private:
    void OnScrollEnd(int from, int to);

    Ref<Norvex::IBindableComponent> teamsDriver;
    Ref<SceneObject> views;

    bool isChosen = false;
    int previousScrollTowardContext = -1;
};

// The components below it register here, so that the binder of the map's screen doesn't bind them.
class TeamsComponentBinder final : public Norvex::AbstractComponentBinder {
public:
    static void Describe(TypeDescription<TeamsComponentBinder> type);
};

// The tab of the teams' page. For a member of a team, its pip tells of a new season of the leagues, or of news in the
// chat.
class IslandCanvasV2TeamsButton final : public IslandCanvasV2NavigatorButton {
public:
    void Bind() override;
    void Unbind() override;
    void RefreshNotificationPipState() override;

    static void Describe(TypeDescription<IslandCanvasV2TeamsButton> type);
};

}
