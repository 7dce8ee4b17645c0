#pragma once

#include "Game/UI/DebugTools/DebugForm.h"

#include "Hostside/Frames/Routine.h"

namespace MatchGame {
class AbstractLevelDefinition;
}

namespace Tarrowby {

class ILevelProgression;

// Finds the nearest level with the chosen block, goal or both, and takes the player there. The search is spread over
// several frames, so the menu stays usable.
class LevelSeeker {
public:
    static constexpr std::string_view NOT_APPLICABLE = "N/A";
    static constexpr std::string_view ANY_VARIANT = "AnyVariant";
    static constexpr std::string_view SELECT_SEARCH_PARAMETERS = "Select search parameters";

    ~LevelSeeker() { StopSeekLevel(); }

    // Adds the rows of the search, with nothing chosen.
    void AddTo(const DebugForm &box);
    void StopSeekLevel();

    // Looks at the level's first board only.
    static bool LevelHasBlock(const MatchGame::AbstractLevelDefinition &level, std::string_view block,
                              std::string_view blockVariant);
    static bool LevelHasBlockGoal(const MatchGame::AbstractLevelDefinition &level, std::string_view blockName,
                                  std::string_view blockVariant);

private:
    struct Kind {
        std::string block{NOT_APPLICABLE};
        std::string variant;

        bool IsWanted() const { return !block.empty() && block != NOT_APPLICABLE; }
    };

    void AddKind(const DebugForm &box, std::string_view caption, const std::string &name, Kind LevelSeeker::*kind);
    void OnSearchParamChanged();
    void OnSeekLevelClicked(const DebugForm &box);
    void SeekLevel();
    Routine SeekLevel(int32_t worldType, bool isBidirectional);
    bool Fits(const MatchGame::AbstractLevelDefinition &level) const;
    void Show(std::string_view status, bool isUsable) const;

    Kind block, blockGoal;
    bool isBidirectional = false;
    int32_t worldType = 0;
    // The level that was found, or -1.
    int32_t seekLevelTarget = -1;
    DebugRow seekLevelButton;
    Routine seekLevelCo;
};

}
