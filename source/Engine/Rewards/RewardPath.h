#pragma once

#include <string>
#include <vector>

namespace Norvex {

// Tables name tables, and substitutes have substitutes. This is one step of a walk through them: while it lives, its
// key is on the path. A step that leads back to a key of the path is logged and not taken.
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
