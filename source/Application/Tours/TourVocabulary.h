#pragma once

#include "Foundation/Time.h"
#include "Foundation/Value.h"

#include <string>
#include <vector>

namespace Tarrowby {

class Tour;

// The game is not as the tour says, or the tour makes no sense.
class TourFailure : public Error {
    using Error::Error;
};

// What a line has in the places of its pattern, in their order. What doesn't read as asked is a TourFailure.
class TourArguments {
public:
    TourArguments() = default;
    explicit TourArguments(std::vector<std::string> written) : written(std::move(written)) {}

    const std::string &operator[](size_t place) const { return written.at(place); }
    // Without its quotes, if it has any. "the text KEY" and "the text KEY with 4, Robin" are what the game says there.
    std::string Text(size_t place) const;
    // Whether it can only be a text: in quotes or by its key.
    bool IsText(size_t place) const;
    int32_t Number(size_t place) const;
    // "1.5s", "2h 30m", "3 frames"; also "ms" and "d".
    TimeSpan Time(size_t place) const;
    Value Json(size_t place) const;

private:
    std::vector<std::string> written;
};

// In a pattern, small words stand for themselves, and each word in capitals for one or more of the script's: "drag
// PLACE to PLACE". NUMBER, TIME and VALUE (JSON) only fit what reads as such. Of several patterns that fit a line, the
// one with the most small words counts.
struct TourStep {
    std::string_view pattern;
    std::string_view help;
    // It steps the frames that it needs, and throws where it fails.
    void (*play)(Tour &tour, const TourArguments &arguments);
};

// Why something is not so; empty when it is.
using Objection = std::string;

// What may follow "expect" and "wait for".
struct TourCondition {
    std::string_view pattern;
    std::string_view help;
    Objection (*check)(Tour &tour, const TourArguments &arguments);
};

// What tours can say. A topic adds its words from a file of its own in Steps/, which no list names:
//
//     const TourVocabulary ovenWords(
//         "The oven",
//         {{"bake for TIME", "heats it", [](Tour &tour, const TourArguments &with) { ... with.Time(0) ... }}},
//         {{"oven is hot", "", [](Tour &, const TourArguments &) { return Unless(IsHot(), "It is cold"); }}});
class TourVocabulary {
public:
    // The hook runs before each start of the game, with fresh process state.
    TourVocabulary(std::string_view topic, std::vector<TourStep> steps, std::vector<TourCondition> conditions = {},
                   void (*beforeStart)(Tour &tour) = nullptr);

    template <typename Phrase>
    struct Reading {
        const Phrase *phrase = nullptr;
        TourArguments arguments;
    };
    // A TourFailure where no pattern fits.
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

// Cuts at the separator, but not within double quotes; empty parts are left out.
std::vector<std::string_view> SplitOutsideQuotes(std::string_view text, char separator);

}
