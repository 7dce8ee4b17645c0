#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

class DadavUvoriThemeData;

// The doughnut race: the first to win a set number of levels in a row wins.
class IDadavUvoriQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool TaskStarted() const = 0;
    // The same as TaskStarted() above.
    virtual bool Started() const = 0;
    virtual int32_t TaskIndex() const = 0;
    virtual std::string TitleText() const { return {}; }
    virtual std::string TimerText() const { return {}; }
    // True if the player has won or lost a race and hasn't been told yet.
    virtual bool HasUnseenResult() const = 0;
    // True if the race is against a single rival.
    virtual bool DonutDuelEnabled() const = 0;
    // Calls back at once or after loading, with the theme's data or, outside a season, with null.
    virtual void BindThemeData(const Delegate<void(DadavUvoriThemeData *)> &callback) = 0;

    // Returns the entry for the current task, or T() before the first task. The last entry serves all later tasks.
    template <typename T>
    T GetDataFromTaskIndex(const std::vector<T> &list) const {
        return list.empty() || TaskIndex() < 0 ? T() : list[std::min(size_t(TaskIndex()), list.size() - 1)];
    }
};

}
