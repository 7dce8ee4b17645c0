#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/CoreBehaviour.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

struct RequestJumpToEpisode;

// Keeps the map's current page: the number of the episode that the map shows, or will show after the level. The page
// follows the player's progress, and he can turn it.
class IslandPagination final : public Norvex::CoreBehaviour {
public:
    // The component of the map's screen, or null until that is loaded.
    static IslandPagination *Find();

    int32_t Current() const { return current; }
    // The pages of the world that the player is in.
    int32_t First() const;
    int32_t Last() const;
    bool HasNext() const { return current < Last(); }
    bool HasPrevious() const { return First() < current; }
    int32_t Next() const { return HasNext() ? current + 1 : current; }
    int32_t Previous() const { return HasPrevious() ? current - 1 : current; }

    // Ignored while input is blocked.
    void LoadNext();
    void LoadPrevious();
    // Loads the current world again, on the page newCurrent.
    void LoadNewCurrent(int32_t newCurrent);
    // Whether LoadNewCurrent has chosen the page to show. True only once for each choice. If false,
    // UpdateCurrentToUnlockedEpisode has to choose.
    bool TakeChosenPage() { return std::exchange(isPageChosen, false); }
    // Goes to the unlocked episode or, on the way back to the main map, to the page that ReturnToMainMap was given.
    void UpdateCurrentToUnlockedEpisode();
    // Goes from a side world back to this page of the main map; 0 is the player's newest. Always goes to the newest if
    // he had won all levels and there are new ones now.
    void ReturnToMainMap(int32_t page = 0);

    // Goes to the episode that was asked for.
    void Jump();
    // Goes to this episode or, if all levels are won, to the rainbow run. Ignored during a level.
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
    // 0 if none was requested.
    int32_t requestedJumpToEpisode = 0;
    // Makes the requested jump as soon as the map is at rest.
    Routine jumpAtRest;
    bool isPageChosen = false;
    // The page that ReturnToMainMap was given; 0 for none.
    int32_t pageOfMainMap = 0;
};

}
