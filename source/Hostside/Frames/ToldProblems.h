#pragma once

#include <functional>
#include <set>
#include <string>

namespace Hostside {

// What somebody who looked through the files has told of them already. Whoever loads one of them then leaves it out.
std::set<std::string> &ToldProblems();

// While it lives, who looks through the files hears what the loader finds, in place of the console.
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
