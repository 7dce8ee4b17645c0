/*
 * Sets up the owner's age and the phone's locale, publishes privacy policies, and asks which age
 * class and advert consent came of it. The choices wait in the tour's "age" memory until the
 * preparation function applies them to the phone, so they have no effect on a game that already
 * runs. The questions read the compliance service and the advert mediation directly.
 */
#include "Application/Tours/Tour.h"
#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Native/AdMediation.h"
#include "StandIns/Backend/Compliance/Compliance.h"
#include "StandIns/Phone/OwnersAge.h"

namespace Tarrowby {

namespace {

void PreparePhoneForAge(Tour &tour) {
    const Dictionary chosen = tour.Memory("age");
    if (!chosen.Has("isSecret"))
        StandIns::OwnersAge::Share(StandIns::OwnersAge::Adult);
    // The last argument lets the choice replace a value that the process has already. Without a
    // chosen locale the environment stays as it is.
    if (chosen.Has("locale"))
        setenv("LC_ALL", Convert<std::string>(chosen["locale"]).c_str(), true);
}

Objection HasAgeClass(Tour &, const TourArguments &with) {
    const std::string actual =
        NameOf(Kelvane::ComplianceSdk::ComplianceService::Service()->ComplianceState()->AgeClass());
    // Compared as text with the class's name, so the tour must spell it exactly as in
    // "UnknownAge".
    return Unless(actual == with.Text(0), "It is " + actual);
}

Objection HasAdvertConsent(Tour &, const TourArguments &with) {
    const std::optional<bool> consent = Norvex::AdMediation::Current().hasUserConsent;
    // Three cases: no value yet is "open", true is "given" and false is "refused". Testing the
    // optional alone would take a refusal for consent, as it holds a value then too.
    const std::string actual = !consent ? "open" : *consent ? "given" : "refused";
    return Unless(actual == with.Text(0), "It is " + actual);
}

const TourVocabulary
    ageWords("Age and consent",
             {{"keep the age secret",
               "before a start; otherwise the phone says that its owner is an adult, and the game doesn't ask",
               [](Tour &tour, const TourArguments &) { tour.Memory("age").Set("isSecret", true); }},
              {"set the phone to LOCALE", "before a start, such as en_IE; the region decides on ages and consent",
               [](Tour &tour, const TourArguments &with) { tour.Memory("age").Set("locale", with.Text(0)); }},
              {"publish the privacy policy VERSION", "",
               [](Tour &tour, const TourArguments &with) {
                   tour.Backend().Steer<StandIns::Compliance>()->PublishPolicy(with.Text(0));
               }}},
             {{"the age class is CLASS", "Adult, Teen, Child or UnknownAge", HasAgeClass},
              {"consent to adverts is ANSWER", "given, refused, or open in this run", HasAdvertConsent}},
             PreparePhoneForAge);

}

}
