#pragma once

#include <string>
#include <vector>

namespace Norvex {

// Prevents endless recursion through tables in payout tables and substitutes of substitutes. While a step lives, its
// key is on the path. Another step to the same key is logged and not taken.
//
//     if (const RewardPathStep step{path, table.Key()})
//         Expand(table);
class RewardPathStep {
public:
    RewardPathStep(std::vector<std::string> &path, const std::string &key);
    ~RewardPathStep();
    RewardPathStep(const RewardPathStep &) = delete;

    explicit operator bool() const { return isTaken; }
    static void ReportCycle(const std::string &key);

private:
    std::vector<std::string> &path;
    bool isTaken;
};

}
