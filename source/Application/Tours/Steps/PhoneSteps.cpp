#include "Application/Tours/Tour.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "StandIns/Phone/OpenedLink.h"
#include "StandIns/Phone/Phone.h"
#include "StandIns/Phone/ReferringPost.h"
#include "StandIns/Phone/SlowAnswers.h"
#include "StandIns/Phone/Vibrator.h"

namespace Tarrowby {

namespace {

using StandIns::Vibrator;

Objection HasVibrated(Tour &, const TourArguments &with) {
    // One equal call among those since the list was last cleared is enough, whatever came before
    // or after it.
    return Unless(std::ranges::count(Vibrator::Current().calls, with.Text(0)) > 0, "It has not");
}

Objection IsStill(Tour &, const TourArguments &) {
    const std::vector<std::string> &calls = Vibrator::Current().calls;
    return calls.empty() ? Objection() : "It has vibrated with " + calls.front();
}

Objection PlaysMusic(Tour &, const TourArguments &with) {
    const Norvex::MusicDefinition *music = Norvex::Services::Sound()->PlayingMusic();
    // Silence is named "none", so a tour can check for it with "the music is none".
    const std::string heard = music ? music->Identifier() : "none";
    return Unless(heard == with.Text(0), "It is " + heard);
}

// Opens a link. If the game isn't running, the link opens it at its next start.
void OpenLink(Tour &tour, const TourArguments &with) {
    if (tour.IsRunning())
        StandIns::OpenedLink::Open(with.Text(0));
    else
        tour.Memory("phone").Set("link", with.Text(0));
}

// Sets how long a service of the phone takes to answer. This lasts even when the game is killed and started again.
void DelayAnswers(Tour &tour, const std::string &service, float seconds) {
    // "services" is the phrase's word for the services without a name of their own. It is
    // translated before both uses below, so PreparePhone can pass the stored names on unchanged.
    const std::string name = service == "services" ? "" : service;
    StandIns::SlowAnswers::Current().SetDelay(name, seconds);
    tour.Memory("phone delays").Set(name, seconds);
}

void PreparePhone(Tour &tour) {
    for (const auto &[service, seconds] : tour.Memory("phone delays"))
        StandIns::SlowAnswers::Current().SetDelay(service, Convert<float>(seconds));
    const Dictionary memory = tour.Memory("phone");
    // The step writes only to the memory, so the vibrator appears when this line next runs.
    Vibrator::Current().isPresent = memory.Has("hasVibrator");
    // The link was left by OpenLink while the game wasn't running. Its text is copied into a
    // string of its own before the entry is removed.
    if (const Value *link = memory.Find("link"))
        StandIns::OpenedLink::Open(std::string(link->AsText()));
    // Without this, the same link would open again at every later start.
    memory.Remove("link");
}

const TourVocabulary phoneWords(
    "The phone",
    {{"give the phone a vibrator", "from the next start on",
      [](Tour &tour, const TourArguments &) { tour.Memory("phone").Set("hasVibrator", true); }},
     {"open the link URL", "outside of the game; if that doesn't run, it starts with the link", OpenLink},
     {"have come through a post with URL", "in the social network, to the game that runs",
      [](Tour &, const TourArguments &with) { StandIns::ReferringPost::Current().link = with.Text(0); }},
     {"let the phone's SERVICE take TIME",
      "for each answer: adverts, age, checkout, consent, network, notifications, platform, review, rewards, sharing,"
      " sign-in, store, store-sheet (until that opens), or services for all others",
      [](Tour &tour, const TourArguments &with) { DelayAnswers(tour, with[0], float(with.Time(1).TotalSeconds())); }},
     {"let the phone's SERVICE never answer", "",
      [](Tour &tour, const TourArguments &with) { DelayAnswers(tour, with[0], StandIns::SlowAnswers::Never); }},
     {"let the memory run low", "", [](Tour &, const TourArguments &) { StandIns::Phone::RunLowOnMemory(); }},
     {"display an advert", "one that nobody asked for",
      [](Tour &, const TourArguments &) { StandIns::Phone::DisplayInterstitial(); }},
     {"forget the vibrations", "", [](Tour &, const TourArguments &) { Vibrator::Current().calls.clear(); }}},
    {{"the phone has vibrated with PATTERN", "a file of content/vibrations, or \"50 ms\"", HasVibrated},
     {"the phone is still", "it has not vibrated", IsStill},
     {"the music is FILE", "such as sounds/Music", PlaysMusic}},
    PreparePhone);

}

}
