/*
 * Gives tours their general checks: conditions that must hold now, throughout a span or at some
 * point, and messages that the log must, may or must not have. A condition comes as text and is
 * turned into a function returning an objection, which is empty when the condition holds. "expect"
 * turns an objection into a failure, while "wait for" hands the function to the tour's wait.
 */
#include "Application/Tours/Tour.h"

namespace Tarrowby {

namespace {

std::function<Objection()> ConditionOf(Tour &tour, const std::string &text) {
    // The text is read once, here; each call then runs the check anew. The tour is held by
    // reference, so the function must not outlive it.
    return [&tour, read = TourVocabulary::ReadCondition(text)] { return read.phrase->check(tour, read.arguments); };
}

void ExpectFor(Tour &tour, const std::string &text, TimeSpan span) {
    const auto expect = [check = ConditionOf(tour, text)] {
        if (const Objection objection = check(); !objection.empty())
            throw TourFailure(objection);
    };
    // Checked directly first, because the plain "expect" passes an empty span and must still test
    // the condition once.
    expect();
    tour.Wait(span, expect);
}

const TourVocabulary checkWords(
    "Checks",
    {{"expect CONDITION", "it holds now", [](Tour &tour, const TourArguments &with) { ExpectFor(tour, with[0], {}); }},
     {"expect CONDITION throughout TIME", "it holds in every frame",
      [](Tour &tour, const TourArguments &with) { ExpectFor(tour, with[0], with.Time(1)); }},
     {"wait for CONDITION", "whatever may follow \"expect\" below; at most 30 s",
      [](Tour &tour, const TourArguments &with) { tour.WaitUntil(ConditionOf(tour, with[0])); }},
     {"wait for CONDITION within TIME", "",
      [](Tour &tour, const TourArguments &with) { tour.WaitUntil(ConditionOf(tour, with[0]), with.Time(1)); }},
     {"an error will say TEXT", "from here on such errors don't fail the tour, and one must come",
      [](Tour &tour, const TourArguments &with) { tour.Log().Announce(with.Text(0), true); }},
     {"an error may say TEXT", "",
      [](Tour &tour, const TourArguments &with) { tour.Log().Announce(with.Text(0), false); }},
     {"the next step fails with TEXT", "",
      [](Tour &tour, const TourArguments &with) { tour.ExpectFailure(with.Text(0)); }}},
    {{"the log has TEXT", "",
      [](Tour &tour, const TourArguments &with) {
          return Unless(tour.Log().Has(with.Text(0)), "Nothing in the log says " + with[0]);
      }},
     {"the log has no TEXT", "", [](Tour &tour, const TourArguments &with) {
          return Unless(!tour.Log().Has(with.Text(0)), "The log says " + with[0]);
      }}});

}

}
