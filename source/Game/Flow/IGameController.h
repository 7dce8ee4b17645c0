#pragma once

#include "Hostside/Animation/Animator.h"

#include <string_view>

namespace MatchGame {
class AbstractLevelDefinition;
}

namespace Tarrowby {

// Names that the code shares with the game's flow (content/flow/Game.json). The flow may have more states and triggers
// than these.
struct GameControllerState {
    // Triggers. The answers that any state may wait for:
    static constexpr std::string_view AFFIRMATIVE = "Affirmative";
    static constexpr std::string_view NEGATIVE = "Negative";
    static constexpr std::string_view COMPLETED = "Completed";
    static constexpr std::string_view POPUP_SEQUENCE_COMPLETE = "PopupSequenceComplete";
    // Triggers on the way to the map:
    static constexpr std::string_view FTUE_LEVEL1 = "FTUELevel1";
    static constexpr std::string_view MAP_READY = "MapReady";
    static constexpr std::string_view ISLAND_FLOW_COMPLETE = "IslandFlowComplete";
    static constexpr std::string_view PVP_EVENT_END_COMPLETE = "PVPEventEndComplete";
    static constexpr std::string_view ENTER_TIER_CHALLENGE = "EnterTierChallenge";
    static constexpr std::string_view RAINBOW_RUN_END_TRANSITION = "RainbowRunEndTransition";
    static constexpr std::string_view EXIT_TIER_CHALLENGE = "ExitTierChallenge";
    static constexpr std::string_view CONTINUE_AFTER_MAP_LOAD = "ContinueAfterMapLoad";
    static constexpr std::string_view BACK_TO_MAP = "BackToMap";
    // Triggers that open something from the map:
    static constexpr std::string_view EXIT_GAME = "ExitGame";
    static constexpr std::string_view STORE = "Store";
    static constexpr std::string_view WELCOME_SCREEN = "WelcomeScreen";
    static constexpr std::string_view SOCIAL_PANEL = "SocialPanel";
    static constexpr std::string_view SOCIAL_PANEL_COMPLETE = "SocialPanelComplete";
    static constexpr std::string_view MAP_EVENT_BADGE = "MapEventBadge";
    static constexpr std::string_view MAP_EVENT_BADGE_COMPLETE = "MapEventBadgeComplete";
    static constexpr std::string_view PET_COLLECTION = "PetCollection";
    static constexpr std::string_view PET_COLLECTION_COMPLETE = "PetCollectionComplete";
    // Triggers of a level:
    static constexpr std::string_view PLAY_LEVEL = "PlayLevel";
    static constexpr std::string_view SHOW_PGBS = "ShowPGBs";
    static constexpr std::string_view FINISHED_PGBS = "FinishedPGBs";
    static constexpr std::string_view WIN_LEVEL = "WinLevel";
    static constexpr std::string_view QUICK_WIN_LEVEL = "QuickWinLevel";
    static constexpr std::string_view LOSE_LEVEL = "LoseLevel";
    static constexpr std::string_view QUIT_LEVEL = "QuitLevel";
    static constexpr std::string_view STAMP_CARD_EVENT_IS_RUNNING = "StampCardEventIsRunning";
    static constexpr std::string_view DESPERATE_BUY_STORE_COMPLETE = "DesperateBuyStoreComplete";
    static constexpr std::string_view COIN_FLIP_COMPLETE_PLAY_LEVEL = "CoinFlipCompletePlayLevel";
    static constexpr std::string_view COIN_FLIP_COMPLETE_DESPERATE_BUY = "CoinFlipCompleteDesperateBuy";

    // Parameters that are true or false.
    static constexpr std::string_view HANDLED_PGBS = "HandledPGBs";
    static constexpr std::string_view HAS_LEGAL_MOVE = "HasLegalMove";
    static constexpr std::string_view PAUSED = "Paused";
    static constexpr std::string_view REPLAY_LEVEL = "ReplayLevel";
    static constexpr std::string_view ACHIEVEMENTS_TO_SHOW = "AchievementsToShow";
    static constexpr std::string_view BADGE_LOCK = "BadgeLock";
    static constexpr std::string_view IS_IN_TIER_CHALLENGE = "IsInTierChallenge";
    static constexpr std::string_view ENABLE_OUTOFLIVES_V1 = "EnableOutOfLivesV1";

    // Parameters that are numbers.
    static constexpr std::string_view HEARTS = "Hearts";
    static constexpr std::string_view QUANTITY = "Quantity";

    // For the designers' own use: no code sets or reads these.
    static constexpr std::string_view AFFIRMATIVE_LEVEL = "AffirmativeLevel";
    static constexpr std::string_view LOST_LEVEL_ACHIEVEMENTS_TO_SHOW = "LostLevelAchievementsToShow";
    static constexpr std::string_view WELCOME_SCREEN_CHILD_POPUP_CLOSED = "WelcomeScreenChildPopupClosed";
    static constexpr std::string_view ACHIEVEMENT_POPUPS_COMPLETE = "AchievementPopupsComplete";
    static constexpr std::string_view ANIMATE_COMPLETE_LEVEL_COMPLETE = "AnimateCompleteLevelComplete";
    static constexpr std::string_view SHOW_PRE_LEVEL_POPUP = "ShowPreLevelPopup";
    static constexpr std::string_view BISCANE_CALENDAR_FROM_BADGE = "BiscaneCalendarFromBadge";
    static constexpr std::string_view VIDEO_AD_WATCHED = "VideoAdWatched";
    static constexpr std::string_view NEXT_BOARD = "NextBoard";
    static constexpr std::string_view PVP_END_EVENT = "PVPEndEvent";
    static constexpr std::string_view DESPERATEBUY_V2 = "DesperateBuyV2";
    static constexpr std::string_view POST_FLOW_V2 = "PostFlowV2";
    static constexpr std::string_view SHOW_STAMP_CARD_EVENT_SCREEN = "ShowStampCardEventScreen";

    // The flow's states, each a step of the game.
    static constexpr std::string_view UNLOCK_ISLAND = "Unlock Island";
    static constexpr std::string_view MAP_PROGRESS = "Map Progress";
    static constexpr std::string_view PVP_END_EVENT_FLOW_STATE = "PVP End Event Flow";
    static constexpr std::string_view MAP_ENTRY = "Map Entry";
    static constexpr std::string_view WAIT_FOR_INPUT_STATE = "Wait for Input";
    static constexpr std::string_view SOCIAL_PANEL_STATE = "Social Panel";
    static constexpr std::string_view SHOW_STORE_STATE = "Show Store";
    static constexpr std::string_view SHOW_STORE_STATE_OOH = "Show Store (OOH)";
    static constexpr std::string_view SHOW_PRE_LEVEL_POPUP_STATE = "Show Pre-Level Popup";
    static constexpr std::string_view SHOW_GAME_TUTORIALS_STATE = "Show Game Tutorials";
    static constexpr std::string_view PLAY_GAME_STATE = "Play Game";
};

// The service that leads through the game: from the title to a level, through it and on.
class IGameController {
public:
    virtual ~IGameController() = default;
    // The flow's state machine: each state is a step of the game. Code that finishes a step sets a trigger, which leads
    // to the next one.
    virtual Animator &StateAnimator() const = 0;
    virtual bool IsInState(std::string_view stateName) const = 0;
    // Called when the player gives up. Does nothing unless a level is being played.
    virtual void QuitLevel() = 0;
    // Plays the level that the level editor has chosen. A player without a heart is given one.
    virtual void Pexlar_PlayLevel(const MatchGame::AbstractLevelDefinition *levelDefinition) = 0;
};

}
