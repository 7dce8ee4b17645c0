#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "MatchGame/Board/BlockDefinition.h"

namespace Tarrowby {

// What earns praise.
enum class SmartActionType : int32_t {
    MakeBreaker,
    UseBreaker,
    MakeRainbowCake,
    ObjectivesCollected,
    SuperCombo,
    UseAirship,
    UseIGB,
    MegaCombo,
    UltraCombo
};

// The praise. Each value is the number of the canvas effect that shows it.
enum class SmartActionMessage : int32_t {
    Nice = 6,
    Bravo = 7,
    Wonderful = 8,
    Masterful = 9,
    Crafty = 200,
    Blast = 201,
    PieceDeCake = 202,
    Delicieuse = 203,
    BonCombo = 204,
    BonVoyage = 205,
    Clever = 206,
    CremeDeLaCreme = 207
};

// Which moves are praised, with which words and how often.
class SmartPlayerReinforcementConfig final : public Norvex::AbstractConfigRoot {
public:
    struct SmartAction {
        SmartActionType type{};
        bool enabled = false;
        SmartActionMessage message{};
        // The number of the action's entry in `tiers`, counted from 1.
        int32_t tier = 0;

        void FromObject(const Value &value);
    };
    struct TierConfigData {
        int32_t maxPerMove = 0;
        // Whether the praise appears in the middle of the screen, not over the tile that earned it.
        bool center = false;
        float scale = 0;

        void FromObject(const Value &value);
    };
    // The effect for the cascade with the number `count`. Of several effects for the same cascade, one is chosen by
    // chance.
    struct CascadeConfigData {
        int32_t count = 0;
        bool enabled = false;
        int32_t effectIndex = 0;

        void FromObject(const Value &value);
    };
    // The number of goal pieces in one move that earns praise.
    struct GameModeCollectionTrigger {
        std::string gameMode;
        int32_t trigger = 0;
    };

    bool showOnFTUE = false;
    // How many words of praise can be on the screen at once. Further praise is dropped.
    int32_t maxSimultaneous = 0;
    std::vector<SmartAction> actions;
    std::vector<CascadeConfigData> cascades;
    std::vector<TierConfigData> tiers;
    std::vector<GameModeCollectionTrigger> gameModeCollectionTriggers;

    // These block definitions are set in configRoots.json, and not read by FromObject().
    std::vector<Ref<MatchGame::BlockDefinition>> breakerDefinitions;
    Ref<MatchGame::BlockDefinition> rainbowDefinition;
    // Counts as a rainbow, too.
    Ref<MatchGame::BlockDefinition> superRainbowDefinition;
    Ref<MatchGame::BlockDefinition> hiderDefinition;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<SmartPlayerReinforcementConfig> type);
};

}
