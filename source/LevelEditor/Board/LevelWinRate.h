#pragma once

#include "LevelEditor/Board/PlayedCopy.h"

#include "Hostside/Text/Label.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"

namespace Tarrowby {
class BlindPower;
}

namespace LevelEditor {

// Tells how hard a level is: the greedy AI plays it a thousand times in the background, with the seeds and the
// configuration of "./play --simulate", so both report the same rate. Then it plays as often with each pet that the
// level's card offers. Results so far are shown while the games go on.
class LevelWinRate final : public Component {
public:
    static constexpr int32_t GAMES = 1000;

    // A grade of difficulty: its name, and the least share of games that are won.
    struct Band {
        float share = 0;
        std::string name;
        static void Describe(TypeDescription<Band> type);
    };

    void Begin(std::shared_ptr<const PlayedCopy> level);
    // Called when the level has changed. The result stays visible, marked as outdated.
    void End();
    bool IsRunning() const { return bool(running); }
    // The games without a pet.
    const MatchGame::LevelGames &Result() const { return result; }

    static void Describe(TypeDescription<LevelWinRate> type);

protected:
    void OnDestroyed() override { End(); }

private:
    struct PetGames {
        std::string pet;
        std::shared_ptr<const Tarrowby::BlindPower> power;
        MatchGame::LevelGames result;
        int32_t Percent() const { return (result.wins * 100 + result.games / 2) / result.games; }
    };

    void OnUpdate() override;
    // Begins the games with this pet; null for those without.
    void Play(PetGames *pet);
    // The pets that players have when they come to the level.
    static std::vector<PetGames> PetsFor(const MatchGame::AbstractLevelDefinition &level);
    void Show();
    std::string BandOf(float share) const;
    std::string Details() const;
    std::string DetailsOfPets() const;

    Ref<Label> rate;
    Ref<Label> details;
    // From the easiest to the hardest.
    std::vector<Band> bands;

    std::shared_ptr<const PlayedCopy> copy;
    std::optional<MatchGame::BaseBoardServices> services;
    std::unique_ptr<MatchGame::RunningLevelGames> running;
    MatchGame::LevelGames result;
    // In the order of the level's card.
    std::vector<PetGames> pets;
    // Where the results of the running games go: `result`, or that of a pet.
    MatchGame::LevelGames *measured = &result;
    bool isOutdated = false;
    float untilShown = 0;
};

}
