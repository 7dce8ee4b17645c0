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
    // Returns true once after LoadNewCurrent, whose change of world keeps the chosen page. Other changes of world go
    // back to the unlocked episode.
    bool TakeChosenPage() { return std::exchange(isPageChosen, false); }
    // Goes to the unlocked episode or, on the way back to the main map, to the page that ReturnToMainMap was given.
    void UpdateCurrentToUnlockedEpisode();
    // Leads back from a side world to an island that has opened since then, or else to this page. 0 is the newest page.
    void ReturnToMainMap(int32_t page = 0);

    // Goes to the episode that was asked for.
    void Jump();
    // Does nothing during a level. At the end of the content, it leads to the rainbow run.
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
