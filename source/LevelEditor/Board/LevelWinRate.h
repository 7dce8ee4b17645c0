#pragma once

#include "LevelEditor/Board/PlayedCopy.h"

#include "Hostside/Text/Label.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"

namespace LevelEditor {

// Tells how hard a level is: the greedy AI plays it a thousand times in the background, with the seeds and the
// configuration of "./play --simulate", so both report the same rate. Results so far are shown while the games go on.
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
    const MatchGame::LevelGames &Result() const { return result; }

    static void Describe(TypeDescription<LevelWinRate> type);

protected:
    void OnDestroyed() override { End(); }

private:
    void OnUpdate() override;
    void Show();
    std::string BandOf(float share) const;
    std::string Details() const;

    Ref<Label> rate;
    Ref<Label> details;
    // From the easiest to the hardest.
    std::vector<Band> bands;

    std::shared_ptr<const PlayedCopy> copy;
    std::optional<MatchGame::BaseBoardServices> services;
    std::unique_ptr<MatchGame::RunningLevelGames> running;
    MatchGame::LevelGames result;
    bool isOutdated = false;
    float untilShown = 0;
};

}
