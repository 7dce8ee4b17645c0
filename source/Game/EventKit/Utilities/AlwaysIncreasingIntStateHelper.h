#pragma once

#include <cstdint>
#include <string_view>

namespace Tarrowby {

class IBaseQuestModel;

// Lets a value in a quest's state fall, although stored numbers must only grow. It stores two numbers, under the key
// with "Start" and with "End" behind it; their difference is the value. If the model is null, nothing is stored.
struct AlwaysIncreasingIntStateHelper {
    static int64_t Get(const IBaseQuestModel *model, std::string_view key, int64_t defaultStart = 0,
                       int64_t defaultEnd = 0);
    // Sets the value by raising the stored "Start" or "End", so that "End" minus "Start" becomes `value`.
    static void Set(IBaseQuestModel *model, std::string_view key, int64_t value, int64_t defaultStart = 0,
                    int64_t defaultEnd = 0);
    // Sets the value, which is "End" minus "Start", by raising both. It must lie between `minimum`, which may be
    // negative, and `maximum`.
    static void SetFixedRange(IBaseQuestModel *model, std::string_view key, int64_t value, int64_t minimum,
                              int64_t maximum, int64_t defaultStart = 0, int64_t defaultEnd = 0);

    static int64_t GetStart(const IBaseQuestModel &model, std::string_view key, int64_t defaultStart);
    static int64_t GetEnd(const IBaseQuestModel &model, std::string_view key, int64_t defaultEnd);
    static void SetStart(IBaseQuestModel &model, std::string_view key, int64_t start);
    static void SetEnd(IBaseQuestModel &model, std::string_view key, int64_t end);
};

}
