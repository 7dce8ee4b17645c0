#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// A quest with levels of its own, which keeps how far the player has come in them.
class ISideWorldQuestModel : public virtual Norvex::IQuestModel {
public:
    virtual int32_t WorldId() const = 0;
    virtual int32_t LevelCount() const = 0;
    // The asset of a level's definition; empty if the level has none.
    virtual std::string GetLevelMapping(int32_t levelId) const = 0;

    virtual int32_t CurrentLevel() const = 0;
    virtual void SetCurrentLevel(int32_t value) = 0;
    virtual int32_t UnlockedLevel() const = 0;
    virtual void SetUnlockedLevel(int32_t value) = 0;
};

}
