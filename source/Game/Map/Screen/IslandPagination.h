#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/CoreBehaviour.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

struct RequestJumpToEpisode;

// The episode that the map shows, or will show at its next entry. It follows the player's progress, and he can turn it
// like a page.
class IslandPagination final : public Norvex::CoreBehaviour {
public:
    // The one of the map's screen, from when that is loaded; else none.
    static IslandPagination *Find();

    int32_t Current() const { return current; }
    // Of the world that the player is in.
    int32_t First() const;
    int32_t Last() const;
    bool HasNext() const { return current < Last(); }
    bool HasPrevious() const { return First() < current; }
    int32_t Next() const { return HasNext() ? current + 1 : current; }
    int32_t Previous() const { return HasPrevious() ? current - 1 : current; }

    // Not while input is blocked.
    void LoadNext();
    void LoadPrevious();
    // The world that is shown is entered again, on that page.
    void LoadNewCurrent(int32_t newCurrent);
    // True once after LoadNewCurrent. The change of world that it has asked for keeps the page; any other goes back to
    // the unlocked episode.
    bool TakeChosenPage() { return std::exchange(isPageChosen, false); }
    // Or, on the way back to the main map, to the page that was asked for.
    void UpdateCurrentToUnlockedEpisode();
    // From a side world. If an island has opened meanwhile it leads there, else to this page; 0 is the newest.
    void ReturnToMainMap(int32_t page = 0);

    // To the episode that was asked for.
    void Jump();
    // Not from a level. At the end of the content it leads to the rainbow run.
    void HandleJumpToEpisode(int32_t newEpisode);
    void PlayNextIslandSound() const;

    static void Describe(TypeDescription<IslandPagination> type);

protected:
    void OnCreated() override;

private:
    void Turn(int32_t page, std::string_view caller, std::string_view direction);
    void OnLevelPreWin(MatchGame::LevelPreWinEvent &event);
    void OnRequestJumpToEpisode(RequestJumpToEpisode &event);
    Routine JumpAtRest();
    void PrepareJump();

    Ref<Norvex::SoundDefinition> nextIslandSoundDefinition;

    int32_t current = 0;
    // 0 is none.
    int32_t requestedJumpToEpisode = 0;
    // Until the player looks at the map, or that is loaded anyway.
    Routine jumpAtRest;
    bool isPageChosen = false;
    // 0 is none.
    int32_t pageOfMainMap = 0;
};

}
