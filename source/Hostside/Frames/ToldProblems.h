#pragma once

#include <functional>
#include <set>
#include <string>

namespace Hostside {

// Problems that a check of all files has already reported. When the game then loads such a file, the console leaves the
// problem out, but only the first time.
std::set<std::string> &ToldProblems();

// Receives the problems found in files, instead of the console, as long as it exists. Used by checks of all files.
class ProblemListener {
public:
    using Hear = std::function<void(const std::string &problem)>;

    explicit ProblemListener(Hear hear) : hear(std::move(hear)) { current = this; }
    ~ProblemListener() { current = nullptr; }

    const Hear hear;
    static inline constinit const ProblemListener *current = nullptr;
};

}

using namespace Hostside;
