/*
 * Computes a quest value as the difference of two stored numbers, and changes it by raising one or
 * both of them. Reads and writes of a key must use the same defaults, since these stand in for
 * numbers not yet stored.
 */
#include "Game/EventKit/Utilities/AlwaysIncreasingIntStateHelper.h"

#include "Game/EventKit/Quests/IBaseQuestModel.h"

namespace Tarrowby {

using IncreasingInt = AlwaysIncreasingIntStateHelper;

int64_t IncreasingInt::Get(const IBaseQuestModel *model, std::string_view key, int64_t defaultStart,
                           int64_t defaultEnd) {
    return model ? GetEnd(*model, key, defaultEnd) - GetStart(*model, key, defaultStart) : defaultEnd - defaultStart;
}

void IncreasingInt::Set(IBaseQuestModel *model, std::string_view key, int64_t value, int64_t defaultStart,
                        int64_t defaultEnd) {
    if (!model)
        return;
    const int64_t start = GetStart(*model, key, defaultStart), end = GetEnd(*model, key, defaultEnd);
    // From Start 0 and End 5, the value 7 raises End to 7, and the value 3 raises Start to 2. An
    // equal value writes nothing.
    if (value > end - start)
        SetEnd(*model, key, start + value);
    else if (value < end - start)
        SetStart(*model, key, end - value);
}

void IncreasingInt::SetFixedRange(IBaseQuestModel *model, std::string_view key, int64_t value, int64_t minimum,
                                  int64_t maximum, int64_t defaultStart, int64_t defaultEnd) {
    if (!model || value == Get(model, key, defaultStart, defaultEnd))
        return;
    // The step of maximum - minimum makes up for a negative value, so that End doesn't fall,
    // provided maximum isn't negative. With the range -5 to 5 and both numbers 0, the value -3
    // stores Start 10 and End 7; the value 5 after that stores 17 and 22.
    const int64_t start = GetEnd(*model, key, defaultEnd) + (maximum - minimum);
    SetStart(*model, key, start);
    SetEnd(*model, key, start + value);
}

int64_t IncreasingInt::GetStart(const IBaseQuestModel &model, std::string_view key, int64_t defaultStart) {
    return model.GetStateData<int64_t>(std::string(key) + "Start", defaultStart);
}
int64_t IncreasingInt::GetEnd(const IBaseQuestModel &model, std::string_view key, int64_t defaultEnd) {
    return model.GetStateData<int64_t>(std::string(key) + "End", defaultEnd);
}
void IncreasingInt::SetStart(IBaseQuestModel &model, std::string_view key, int64_t start) {
    model.SetStateData(std::string(key) + "Start", start);
}
void IncreasingInt::SetEnd(IBaseQuestModel &model, std::string_view key, int64_t end) {
    model.SetStateData(std::string(key) + "End", end);
}

}
