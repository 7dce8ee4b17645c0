#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// The player's rivals in a climb.
namespace Tarrowby {

enum class LevelStreakCompetitorType : int32_t { None, Bot };

struct Competitor {
    // For a bot, the number of its profile.
    std::string PlayerId;
    // The levels that he wins in a row before he drops out.
    int32_t StreakCount = 0;
};

class WendalLevelStreakCompetitorBase {
public:
    explicit WendalLevelStreakCompetitorBase(Tarrowby::Competitor competitor) : Competitor(std::move(competitor)) {}
    virtual ~WendalLevelStreakCompetitorBase() = default;
    virtual LevelStreakCompetitorType GetLevelStreakCompetitorType() const { return LevelStreakCompetitorType::None; }

    Tarrowby::Competitor Competitor;
};

class BotWendalLevelStreakCompetitor final : public WendalLevelStreakCompetitorBase {
public:
    using WendalLevelStreakCompetitorBase::WendalLevelStreakCompetitorBase;
    LevelStreakCompetitorType GetLevelStreakCompetitorType() const override { return LevelStreakCompetitorType::Bot; }
};

using LevelStreakCompetitors = std::vector<std::shared_ptr<WendalLevelStreakCompetitorBase>>;

}
