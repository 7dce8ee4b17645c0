#pragma once

#include "Game/Levels/Badges/ProgressBadges.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Sound/SoundComponents.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Window/Screen.h"

namespace MatchGame {
class BlockGoalViewSet;
class DropBlock;
class ResolveEnd;
class ResolveStart;
}

namespace Tarrowby {

class LevelCanvasView;

// A shelf that slides over the level. Its badges show what the player has collected for live events; without badges it
// is hidden. It pauses the game while it is open, and closes when the board moves.
class InLevelCollectionShelf final : public Norvex::AbstractBindableComponent {
public:
    // States of the animator. All but the first one are also triggers.
    static constexpr std::string_view DEFAULT = "Default";
    static constexpr std::string_view ENTER = "Enter";
    static constexpr std::string_view POPUP_ENTER = "Popup_Enter";
    static constexpr std::string_view POPUP_EXIT = "Popup_Exit";

    bool CanToggle() const;
    bool IsOpen() const { return showingShelf; }
    // Ignored while the shelf moves.
    void Toggle();
    void SetPaused(bool paused);
    bool IsInAnimState(std::string_view stateName) const;
    // Makes the badges smaller if there are too many for the grid.
    void RefreshBadgeScaling();

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<InLevelCollectionShelf> type);

protected:
    void OnCreated() override;

private:
    void OnEnterPlayGameBehaviour() { inPlayState = true; }
    void OnExitPlayGameBehaviour() { inPlayState = false; }
    void OnLoadLevelComplete();
    void OnUnloadLevelComplete();
    void OnResolveStart(MatchGame::ResolveStart &);
    void OnResolveEnd(MatchGame::ResolveEnd &);
    void OnDropBlock(MatchGame::DropBlock &) { CloseIfOpen(); }
    void OnConsumeComplete();

    void Open();
    void CloseIfOpen();

    Ref<EventProgressBadgeManager> badgeManager;
    Ref<Transform> badgeContainer;
    // Covers the screen while the shelf is open.
    Ref<Transform> overlayButton;
    // May be null.
    Ref<MatchGame::BlockGoalViewSet> blockGoalViewSet;
    Ref<GridLayoutGroup> gridLayoutGroup;
    // Seen while no badge has anything to show. May be null.
    Ref<SceneObject> emptyNote;
    int32_t numRows = 1;

    Ref<Animator> animator;
    // Made when the shelf is first opened in a level.
    EventProgressBadgeManager::Badges badgeList;
    std::vector<Vector3> badgeScales;
    // The sizes that the designers gave the grid.
    Vector2 cellSize;
    Vector2 cellArea;
    int32_t constraintCount = 1;
    int32_t preferredMaxBadges = 1;

    int32_t numVisibleBadges = 0;
    bool inPlayState = false;
    bool isResolving = false;
    bool showingShelf = false;
    Norvex::BusHandlers handlers;
};

// Opens and closes the shelf by a tap, or by a swipe in the direction that fits how the screen is held.
class InLevelCollectionShelfButton final : public RectComponent, public IPointerDownHandler, public IPointerUpHandler {
public:
    // How many pixels a swipe may go in the wrong direction. So a tap, which hardly moves, counts as a swipe, too.
    static constexpr float SAFETY_DELTA = 5;

    enum class SwipeDirection : int32_t { Up, Down, Left, Right };
    struct SwipeData {
        SwipeDirection direction = SwipeDirection::Up;
        ScreenOrientation orientation = ScreenOrientation::Portrait;
        static void Describe(TypeDescription<SwipeData> type);
    };

    void OnPointerDown(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;

    static void Describe(TypeDescription<InLevelCollectionShelfButton> type);

protected:
    void OnCreated() override;

private:
    bool CanToggle() const;

    // By default the view that contains the button.
    Ref<LevelCanvasView> levelCanvasView;
    // May be null.
    Ref<Norvex::PlaySoundClip> soundClip;
    std::vector<SwipeData> swipeData;

    bool downState = false;
    Vector2 downPosition;
};

}
