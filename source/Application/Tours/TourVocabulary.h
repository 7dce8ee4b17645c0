#pragma once

#include "Foundation/Time.h"
#include "Foundation/Value.h"

#include <string>
#include <vector>

namespace Tarrowby {

class Tour;

// Thrown if the game is not as the tour says, or if the tour itself is invalid.
class TourFailure : public Error {
    using Error::Error;
};

// The arguments of a script's line: one for each word in capitals in a pattern such as "drag PLACE to PLACE". Reading
// one as something that it isn't throws a TourFailure.
class TourArguments {
public:
    TourArguments() = default;
    explicit TourArguments(std::vector<std::string> written) : written(std::move(written)) {}

    const std::string &operator[](size_t place) const { return written.at(place); }
    // Returns the argument without quotes, if it has any. "the text KEY" and "the text KEY with 4, Robin" become the
    // game's text for that key.
    std::string Text(size_t place) const;
    // Whether the argument can only be a text, since it is in quotes or begins with "the text".
    bool IsText(size_t place) const;
    int32_t Number(size_t place) const;
    // Reads "1.5s", "2h 30m" or "3 frames"; also "ms" and "d".
    TimeSpan Time(size_t place) const;
    Value Json(size_t place) const;

private:
    std::vector<std::string> written;
};

// A step that tours can take. In a pattern such as "drag PLACE to PLACE", each word in capitals stands for an argument
// of one or more words; NUMBER, TIME and VALUE (JSON) only fit arguments of that type. If several patterns fit a line,
// the one with the most words in small letters counts.
struct TourStep {
    std::string_view pattern;
    std::string_view help;
    // Plays the frames that the step needs, and throws if it fails.
    void (*play)(Tour &tour, const TourArguments &arguments);
};

// The reason why a condition isn't met; empty if it is.
using Objection = std::string;

// A condition, which may follow "expect" and "wait for".
struct TourCondition {
    std::string_view pattern;
    std::string_view help;
    Objection (*check)(Tour &tour, const TourArguments &arguments);
};

// The steps and conditions that tours can use. A topic adds its own in a file in Steps/, and needn't be listed
// anywhere:
//
//     const TourVocabulary ovenWords(
//         "The oven",
//         {{"bake for TIME", "heats it", [](Tour &tour, const TourArguments &with) { ... with.Time(0) ... }}},
//         {{"oven is hot", "", [](Tour &, const TourArguments &) { return Unless(IsHot(), "It is cold"); }}});
class TourVocabulary {
public:
    // beforeStart runs before each start of the game, after ResetProcessState().
    TourVocabulary(std::string_view topic, std::vector<TourStep> steps, std::vector<TourCondition> conditions = {},
                   void (*beforeStart)(Tour &tour) = nullptr);

    template <typename Phrase>
    struct Reading {
        const Phrase *phrase = nullptr;
        TourArguments arguments;
    };
    // Throws a TourFailure if no pattern fits.
    static Reading<TourStep> ReadStep(std::string_view text);
    static Reading<TourCondition> ReadCondition(std::string_view text);

    static void RunStartHooks(Tour &tour);
    // All patterns with their help.
    static std::string Listing();

private:
    template <typename Phrase>
    static Reading<Phrase> Read(std::string_view text, std::vector<Phrase> TourVocabulary::*phrases);

    const std::string_view topic;
    std::vector<TourStep> steps;
    std::vector<TourCondition> conditions;
    void (*const beforeStart)(Tour &tour);
};

inline Objection Unless(bool isSo, Objection objection) { return isSo ? Objection() : objection; }

// Splits the text at the separator, but not within double quotes; empty parts are left out.
std::vector<std::string_view> SplitOutsideQuotes(std::string_view text, char separator);

}
