#pragma once

#include "Hostside/Animation/NameHash.h"
#include "Hostside/Scene/Component.h"

#include <map>

namespace Hostside {
class Animator;
}
namespace MatchGame {
class BoardController;
class Cascade;
class MadeCombo;
struct LevelLoadComplete;
struct LevelMoveConsume;
}

namespace Tarrowby {

// The chef beside the board, who follows the game. Designers choose the animation for each reaction, and the mood that
// it leaves him in; the animator has to know the triggers of the moods too.
class GameboardUIAvatarController final : public Component {
public:
    enum class EventType : int32_t {
        LevelStartNormal,
        LevelStartHard,
        LevelStartExtreme,
        LevelStartUltra,
        Lose,
        Win,
        GoalsHopeful,
        GoalsWorried,
        LowMovesLeft,
        DesperateBuyKeepPlaying,
        RainbowRainbowCombo,
        NormalCombo,
        MultiCascade,
        AddBoosterToBoard,
        LeaveLevel,
        EventTimerSlideIn,
        EventTimerSlideOut
    };
    // The chef's mood after a reaction. Table_React leaves it unchanged.
    enum class IdleStateTitle : int32_t { Table_React, Table_Idle, Table_Excited, Table_Nervous };

    // How the chef reacts to something. Of several entries for one reaction, the first counts.
    struct EventTypeAnimData {
        Tarrowby::GameboardUIAvatarController::EventType EventType = {};
        std::string AnimTrigger;
        Tarrowby::GameboardUIAvatarController::IdleStateTitle IdleStateTitle = {};
        static void Describe(TypeDescription<EventTypeAnimData> type);
    };

    static constexpr std::string_view RAINBOW_RAINBOW_COMBO = "RainbowBreakerRainbowBreaker";
    static constexpr float HALF = 0.5f;
    static constexpr int32_t LOW_MOVES_LEFT = 5;
    static constexpr NameHash TABLE_IDLE_TRIGGER = "neutral_idle";
    static constexpr NameHash TABLE_NERVOUS_TRIGGER = "nervous";
    static constexpr NameHash TABLE_EXCITED_TRIGGER = "excited";

    // Changes nothing if the chef has no animation for this EventType.
    void SetEventTypeAnimatorTrigger(EventType eventType);
    void ResetTriggers();

    // Called by clips when the chef has come in. The timers of live events beside the board wait for this.
    void OnEnterAnimComplete();
    // Puts the chef back into his last mood. Called by clips and events when a reaction is over.
    void OnGameboardAvatarPreviousIdleEvent();

    static void Describe(TypeDescription<GameboardUIAvatarController> type);

protected:
    void OnCreated() override;

private:
    struct AnimData {
        NameHash AnimHash;
        Tarrowby::GameboardUIAvatarController::IdleStateTitle IdleStateTitle;
    };

    static MatchGame::BoardController *Board();
    template <typename Event>
    void ReactTo(EventType reaction);

    void OnAppInitialized();
    void OnLevelLoadComplete(MatchGame::LevelLoadComplete &event);
    void OnLevelMoveConsume(MatchGame::LevelMoveConsume &event);
    void OnMadeCombo(MatchGame::MadeCombo &command);
    void OnCascade(MatchGame::Cascade &command);
    void OnLevelPreWin();
    void OnLevelUnloadComplete();

    Ref<Animator> animator;
    std::vector<EventTypeAnimData> eventTypeAnimDatas;
    int32_t cascadeCountReq = 3;
    // The text by which the chef recognises a combo of two rainbows: the names of both blocks, joined.
    std::string rainbowRainbowCombo{RAINBOW_RAINBOW_COMBO};

    std::map<EventType, AnimData> eventTypeAnimDataDict;
    // 0 between levels.
    int32_t initialMoveCount = 0;
    IdleStateTitle previousIdleStateTitle = IdleStateTitle::Table_React;
};

}
