#pragma once

#include "LevelEditor/Configuration/PexlarAbstractConfig.h"

namespace LevelEditor {

// What the checks of levels expect, and the names by which they know the game's blocks. A rule is skipped if its name
// or list is empty, or its number is below 0.
class HouseRules final : public PexlarAbstractConfig {
public:
    struct Names {
        // Plain pieces, whose variants are the colours.
        std::string piece = "Block";
        // Blocks of which each variant is a goal of its own.
        std::vector<std::string> goalsByVariant{"Block"};
        std::string collectible = "Collectible";
        // The goals that may ask for collectibles.
        std::vector<std::string> collectibleGoals{"Collectible4"};
        // Goals that grow during play, and so may begin with 0.
        std::vector<std::string> growingGoals{"Honey0"};
        std::vector<std::string> retiredBlocks{"FruitRoll"};
        // The name of a large block. Levels with it need spawn zones, and a block at coveredDepth under each of its
        // cells.
        std::string cover = "ChocolateRabbit";
        int32_t coveredDepth = 4;
        // Blocks whose content comes from a factory of the level, and the word for such a block in messages.
        std::vector<std::string> filledBlocks{"FilledChurro"};
        std::string filledBlock = "Churro";
        // The prediction of win rates asks whether a level has these blocks.
        std::string chocolate = "Chocolate";
        std::string fruitRoll = "FruitRoll";
        // Blocks with these texts in their names are the inlets and outlets of portals.
        std::string portalInlet = "PortalInlet";
        std::string portalOutlet = "PortalOutlet";
        // Blocks that stretch over several cells. Each counts once, at the cell where it begins.
        std::vector<std::string> longBlocks{"FruitRoll", "FruitRollV3", "FilledChurro"};
        // The block that players spread over the board. Its goal is to cover all cells that can be covered.
        std::string spreadCover = "Pomble";
        std::string conveyorBelt = "ConveyorBelt";
        // A part of the names of the overlays that show how belts are linked, in lower case.
        std::string conveyorOverlay = "conveyor";
        // The shared configurations that a level may list although none of their blocks lies on its board.
        std::vector<std::string> configsWithoutBlocks;

        static void Describe(TypeDescription<Names> type);
    };

    struct Levels {
        int32_t fewestMoves = 13;
        bool needsHash = true;
        bool needsDifficulty = true;
        // Whether each level needs music whose name contains the level's game mode.
        bool needsMusic = true;
        // Whether each level needs the configuration that switches newer mechanics on and off.
        bool needsMechanicsConfig = true;

        int32_t lowestTopScore = 201;
        int32_t lowestScore = 200;
        // The smallest gap between the scores of two neighbouring stars, as a share of the highest score. Otherwise the
        // stars would overlap.
        float smallestScoreGap = 0.15f;

        // How many boosters a level must have, and from which level on.
        int32_t boosters = 4;
        int32_t boostersFromLevel = 0;
        int32_t pregameBoosters = 3;
        int32_t pregameBoostersFromLevel = 0;
        int32_t petsFromLevel = 0;

        // Levels that need tags: from this number on, and those with this text in their suffix.
        int32_t tagsFromLevel = 13076;
        std::string taggedSuffix = "rudo";

        static void Describe(TypeDescription<Levels> type);
    };

    struct Boards {
        int32_t fewestAnyColors = 12;
        int32_t fewestColors = 6;
        // From this level on, the dynamic weights must make at least one colour rare.
        int32_t rareColorFromLevel = 0;
        bool checksRuntimeColors = true;

        static void Describe(TypeDescription<Boards> type);
    };

    struct Episodes {
        struct GameModeCount {
            std::string gameMode;
            int32_t count = 0;
            static void Describe(TypeDescription<GameModeCount> type);
        };

        // The expected difficulty of each level of an episode in the main world.
        std::vector<int32_t> cadence{2, 3, 2, 3, 4, 3, 3, 2, 4, 3, 2, 4, 2, 3, 3, 2, 4, 3, 4, 4};
        int32_t hardLevels = 3;
        int32_t extremeLevels = 3;
        std::vector<GameModeCount> gameModes{{"Waffle", 9}, {"Decorating", 8}, {"Ingredient", 3}};

        static void Describe(TypeDescription<Episodes> type);
    };

    struct Paths {
        // Folder of the levels that the game is delivered with.
        std::string levels = "Assets/AssetBundles/Levels/";
        // The folder of the events' levels, whose names may have any form.
        std::string eventLevels;
        std::string powerManager = "Assets/AssetBundles/Powers/PowerManager.asset";
        std::string petManager = "Assets/AssetBundles/Pets/PetAvatarManager.asset";

        static void Describe(TypeDescription<Paths> type);
    };

    // The states of the game's flow that tools wait for or trigger.
    struct Flow {
        // The state in which the player chooses a level, and the state before it, which shows popups.
        std::string map = "Base Layer.Wait for Input";
        std::string mapEntry = "Base Layer.Map Entry";
        std::string launchPopups = "Base Layer.Game Launch Popups";
        std::string winCelebration = "Base Layer.Play Level.Level State.Win Level.Rulo Celebration 0";
        // The states in which the pre-level card is shown.
        std::string preLevel = "Base Layer.Play Level.Pre-Level Shown";
        std::string preLevelAgain = "Base Layer.Play Level.Pre-Level Shown 0";

        static void Describe(TypeDescription<Flow> type);
    };

    Names names;
    Levels levels;
    Boards boards;
    Episodes episodes;
    Paths paths;
    Flow flow;

    // The workbench's rules, or the defaults above.
    static const HouseRules &Current();

    std::string_view ConfigKey() const override { return "HouseRules"; }
    void Initialize() override { MergeTooltipDB(); }

    static void Describe(TypeDescription<HouseRules> type);
};

}
