#pragma once

#include "Game/Tuning/Dts/DTSWrapper.h"
#include "Game/Tuning/Dts/LevelStartValues.h"

#include "MatchGame/Levels/LevelTuning.h"

namespace Tarrowby {

// Asks the tuning server for the moves, colours and difficulty controller of a level. The identifier of the request is
// the level's number.
class LevelStartDTSAdapter final : public AbstractDTSAdapter {
public:
    // The type of the service that keeps the player's avatars. If it is null, the request names no avatars.
    const Type *avatarManagerType = nullptr;

    std::string DTSFunctionName() const override { return dtsFunctionName; }
    bool CanExecute(const std::string &identifier) const override;
    // Whether the level lies strictly between the two numbers of a pair in "LevelsRange".
    static bool CanApplyForLevel(int32_t lvlId, const Dictionary &config);

    void ParseResponse(const Dictionary &response) override {
        isResponseValid = GetResponse().FromDictionary(response);
    }
    // Returns the values for the request, which the server's answer then changes. They are created only at the first
    // call, since they need a player.
    LevelStartValues &GetResponse();
    // The switches and ranges of the difficulty controller, as the last request has found them in the configuration.
    const MatchGame::LevelStartDTSTuningData &Pid() const { return pid; }

    static void Describe(TypeDescription<LevelStartDTSAdapter> type);

protected:
    void PopulateDTSDefaultValues() override;

private:
    void SetLevelFacts(const MatchGame::AbstractLevelDefinition &definition);
    void SetPlayerFacts();
    List SelectedAvatars() const;
    void SetupPid(const Dictionary &pidConfig, const std::string &gameMode);

    std::string dtsFunctionName = "WendalTuningRL";
    std::optional<LevelStartValues> levelStartValues;
    MatchGame::LevelStartDTSTuningData pid;
};

// Hands the server's answer to the board, if it is valid and about this level.
class LevelStartDTSTuningAdapter final : public MatchGame::AbstractLevelTuningAdapter {
public:
    LevelStartDTSTuningAdapter();

    bool Enabled() const override { return enabled && dts && dts->Enabled(); }
    LevelStartDTSAdapter *GetAdapter() const { return dts ? dts->GetAdapter<LevelStartDTSAdapter>() : nullptr; }
    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override;

private:
    IDTSWrapper *dts;
};

}
