#include "Application/Tours/Tour.h"
#include "Foundation/Format.h"
#include "StandIns/Phone/HouseAdverts.h"

namespace Tarrowby {

namespace {

using StandIns::HouseAdverts;

void ChooseAdvertAnswer(Tour &, const TourArguments &with) {
    static const std::map<std::string_view, HouseAdverts::Answer> answers{
        {"rightly", HouseAdverts::Answer::Right},
        {"twice", HouseAdverts::Answer::Twice},
        {"never", HouseAdverts::Answer::Missing},
        {"with a failure", HouseAdverts::Answer::Failure}};
    // The fault must match a key exactly; any other wording fails the step before an answer is
    // changed.
    const auto found = answers.find(with[1]);
    if (found == answers.end())
        throw TourFailure("Adverts answer rightly, twice, never or with a failure");
    // Answers are kept per call, so a new one for "load" replaces the former one for "load" and
    // leaves "show" alone.
    HouseAdverts::Current().answers[with[0]] = found->second;
}

Objection HasShownAdverts(Tour &, const TourArguments &with) {
    const auto shown = int32_t(HouseAdverts::Current().shown.size());
    return Unless(shown == with.Number(0), Format("There were {0}", shown));
}

const TourVocabulary advertWords(
    "Adverts",
    {{"let the adverts answer CALL FAULT", "initialize, load or show; rightly, twice, never or with a failure",
      ChooseAdvertAnswer}},
    {{"the phone has shown NUMBER adverts", "since the process began", HasShownAdverts},
     {"the advertisers may use the player's data", "as the game has told them last",
      [](Tour &, const TourArguments &) { return Unless(!HouseAdverts::Current().doNotSell, "They may not"); }}});

}

}
