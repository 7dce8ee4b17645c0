#pragma once

#include "Game/Map/Screen/IslandCanvasPaging.h"

// The page beside the map with the player's team, and its tab.
namespace Tarrowby {

// Its content is bound only while the page is the chosen one. What players see of it is there from when the page comes
// near until the row of pages rests on another.
class IslandCanvasV2TeamsPage final : public NavigationPageCanvasView {
public:
    // Its place among the usual pages.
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

// Keeps what is below it from being bound with the map's screen.
class TeamsComponentBinder final : public Norvex::AbstractComponentBinder {
public:
    static void Describe(TypeDescription<TeamsComponentBinder> type);
};

// For a member of a team its pip tells of a new season of the leagues, or of news in the chat.
class IslandCanvasV2TeamsButton final : public IslandCanvasV2NavigatorButton {
public:
    void Bind() override;
    void Unbind() override;
    void RefreshNotificationPipState() override;

    static void Describe(TypeDescription<IslandCanvasV2TeamsButton> type);
};

}
