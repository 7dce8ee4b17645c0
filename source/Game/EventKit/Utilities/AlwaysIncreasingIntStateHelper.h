#pragma once

#include <cstdint>
#include <string_view>

namespace Tarrowby {

class IBaseQuestModel;

// Keeps a number that may go up and down in a quest's state, where stored numbers must only grow. So it stores two
// numbers, whose difference is the value, under the key with "Start" and with "End" behind it. If the model is null,
// nothing is stored.
struct AlwaysIncreasingIntStateHelper {
    static int64_t Get(const IBaseQuestModel *model, std::string_view key, int64_t defaultStart = 0,
                       int64_t defaultEnd = 0);
    // Sets the value by raising one of the two numbers just as far as necessary.
    static void Set(IBaseQuestModel *model, std::string_view key, int64_t value, int64_t defaultStart = 0,
                    int64_t defaultEnd = 0);
    // Sets a value from "minimum" to "maximum" by raising both numbers. The new start number is larger than the old end
    // number.
    static void SetFixedRange(IBaseQuestModel *model, std::string_view key, int64_t value, int64_t minimum,
                              int64_t maximum, int64_t defaultStart = 0, int64_t defaultEnd = 0);

    static int64_t GetStart(const IBaseQuestModel &model, std::string_view key, int64_t defaultStart);
    static int64_t GetEnd(const IBaseQuestModel &model, std::string_view key, int64_t defaultEnd);
    static void SetStart(IBaseQuestModel &model, std::string_view key, int64_t start);
    static void SetEnd(IBaseQuestModel &model, std::string_view key, int64_t end);
};

}
