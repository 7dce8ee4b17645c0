#pragma once

#include "Game/Levels/Sources/SuggestedPet.h"
#include "MatchGame/Levels/LevelDefinition.h"

#include "Engine/Utilities/Future.h"

// A level of the game as designers author it (see content/levels/README.md).
namespace Tarrowby {

// What a level is besides its board.
struct LevelModel : MatchGame::AbstractLevelModel {
    int32_t difficultyIndicator = 0;
    // The moves that the level starts with.
    int32_t movesLeft = 0;
    // The points for one star, two stars and so on, in rising order.
    std::vector<int32_t> scores;
    std::vector<int32_t> superStarsScores;
    // The boosters that may be used in the level, and before it.
    std::vector<std::string> boosters;
    std::vector<std::string> pregameBoosters;
    int32_t pregameBoostersAtMove = 0;
    std::string gameMode = "default";
    int32_t levelRevisionTimestamp = 0;
    int32_t editorVersion = 0;
    std::vector<std::string> petsOverride;
    SuggestedPet suggestedPets;

    int32_t GetStarsWithScore(int32_t score) const;
    // Returns 0 if the level doesn't have this many stars.
    int32_t GetScoreWithStars(int32_t stars) const;

    static void Describe(TypeDescription<LevelModel> type);
};

// A level with one board.
class LevelDefinition : public MatchGame::AbstractLevelDefinition {
public:
    Ref<Norvex::TutorialDefinition> tutorialDefinition;
    std::vector<std::string> levelTypeTags;
    // The board as designed. What is played is the active board state, which tools may set to another.
    Ref<MatchGame::BoardStateDefinition> boardStateDefinition;
    LevelModel modelPrototype;

    // Adds the goals of live events in which the player collects things, and shows all goals on the level's screen.
    std::shared_ptr<MatchGame::IBoardController> CreateBoardController(int32_t seed,
                                                                       const MatchGame::BoardInit &init) override;
    Norvex::TutorialDefinition *GetTutorial() const override { return tutorialDefinition.Get(); }
    bool IsBoosterAllowedInLevel(const std::string &boosterName) const override;
    Ref<MatchGame::BoardStateDefinition> ActiveBoardState() const override {
        return activeBoardState ? activeBoardState : boardStateDefinition;
    }
    int32_t MoveCount() const override { return modelPrototype.movesLeft; }
    void SetMoveCount(int32_t value) override { modelPrototype.movesLeft = value; }
    std::string GameMode() const override { return modelPrototype.gameMode; }
    // Always 0, as boards have no hash of their own.
    int32_t GenerateHash() const override { return 0; }

    // Chooses the blocks' variants by the configuration, as the pictures of the goals are needed before the board is
    // made. Does nothing if `initial` is false.
    void PostLoad(bool initial = true) const;
    // Loads a level by the name of its asset or bundle. Null if it is missing or has faults, which are reported.
    static std::shared_ptr<Norvex::Future<Ref<LevelDefinition>>> Load(const std::string &name);
    // Adds a doubt for each star that needs no more points than the star before it.
    std::vector<MatchGame::LevelDoubt> FindDoubts() const override;

    static void Describe(TypeDescription<LevelDefinition> type);

protected:
    const LevelModel *Model() const override { return &modelPrototype; }
    void CheckSettings(AssetLoader &loader) const override;
};

}
