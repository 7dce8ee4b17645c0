/*
 * Puts a player at a level with a chosen definition, sets the configuration, and reads back what
 * the tuning manager makes of them. All of it goes through the game's services, so the helpers
 * share state: the payload filled by Choose is the one TunedBoard reads. A test therefore
 * configures and chooses first, and tunes afterwards.
 */
#pragma once

#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/GameFixture.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "MatchGame/Levels/LevelTuning.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Json.h"
#include "GameServices/Client.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

struct TuningTest : GameTest {
    template <typename Root>
    Root &Configure(std::string_view json) {
        Root &root = *Norvex::Services::Config()->Get<Root>();
        // The object is filled in place and returned by reference, so a test can go on changing
        // single fields after the JSON was read.
        root.FromObject(Json::Parse(json));
        return root;
    }
    template <typename T>
    T &The() {
        return *Player().GetComponent<T>();
    }
    template <typename Adapter>
    Adapter &AdapterOf() {
        return *Norvex::ServiceRef<MatchGame::ILevelTuningManager>()->GetAdapter<Adapter>();
    }
    // Takes the player to the level and chooses it. Its definition comes from the file, which may be another level's.
    LevelDefinition &Choose(int32_t level, const std::string &file = "levels/020") {
        Player().SetUnlockedLevel(level);
        // Mapping and payload must name the same file, or a lookup by number would find another
        // level than the current one.
        Norvex::Services::Config()->Get<LevelMappingConfig>()->DefaultProgression[ToText(level)] = file;
        const Norvex::ServiceRef<ILevelDataPayload> payload;
        payload->SetCurrentLevel(level);
        payload->SetLevelDefinition(ContentLoader::Current().Load<LevelDefinition>(file));
        return *payload->GetLevelDefinition();
    }
    void SetFailedAttempts(int32_t level, int32_t attempts) {
        The<ILevelProgressionManager>().Levels()[level].SetFailedAttemptsToWin(attempts);
    }
    const MatchGame::TuningDataList &Tune(int32_t level) {
        return Norvex::ServiceRef<MatchGame::ILevelTuningManager>()->Apply(level);
    }
    // Tunes the level, and returns the first record of this class in the result, or null.
    template <typename Record>
    std::shared_ptr<Record> RecordFor(int32_t level) {
        // Each call tunes the level again. The cast also accepts classes derived from Record, and
        // the first match wins.
        for (const auto &record : Tune(level)) {
            if (auto wanted = std::dynamic_pointer_cast<Record>(record))
                return wanted;
        }
        return nullptr;
    }
    std::unique_ptr<MatchGame::Simulator> TunedBoard(int32_t level, int32_t designedMoves) {
        // Needs Choose first, as the definition is dereferenced unchecked. The argument selects
        // only the tuning, not the board.
        const LevelDefinition &definition = *Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition();
        return definition.ActiveBoardState()->CreateSimulator({.moveCount = designedMoves, .tuningData = Tune(level)});
    }
};

}
