#pragma once

#include "Application/Tours/TourVocabulary.h"

#include <filesystem>

namespace Tarrowby {

// The steps of a tour in the order in which they are played: loops are unrolled, other scripts taken in, and variables
// filled in. tests/tours/README.md tells how they are written.
struct TourScript {
    struct Line {
        // "FILE:LINE: the step", and below it the loops and scripts that led here.
        std::string origin;
        TourVocabulary::Reading<TourStep> step;
        // A line can have a condition in place of a step: if the condition holds, the tour goes on with the line
        // `next`.
        TourVocabulary::Reading<TourCondition> condition;
        size_t next = 0;
    };

    // Where the project's tours lie.
    static std::filesystem::path Folder();
    // Reads a tour by its name in Folder(), or by the path of its file. The arguments are its $1, $2 and so on. Throws
    // a TourFailure with file and line if the script is invalid.
    static TourScript Read(const std::string &name, const std::vector<std::string> &arguments = {});

    std::string name;
    std::vector<Line> lines;
};

}
