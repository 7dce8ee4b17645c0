/*
 * Lets a tour ask who is signed in, remember that player, make friends and choose how the phone
 * behaves at sign-in. The questions all rest on one lookup that accepts a player only if the
 * account service and the game's client agree. The steps share the tour's "account" memory: some
 * words only write choices there, and the vocabulary's preparation function reads them, so a
 * choice has to be made before the start it is meant for.
 */
#include "Application/Tours/Tour.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Accounts/RestoreProgressService.h"
#include "GameServices/Client.h"
#include "StandIns/Phone/GamePlatform.h"
#include "WendalSocialGraphSdk/WendalSocialGraph.h"

namespace Tarrowby {

namespace {

// Returns the id of the player who is signed in; empty if there is none. The account service must have confirmed him in
// this run, and the game's state must be his.
std::string SignedInPlayer(Tour &tour) {
    if (!tour.IsRunning() || !Norvex::Services::Client())
        throw TourFailure("The game is not running");
    const Kelvane::AuthSdk::PlayerInfoPtr player = PlayerInfoHelper::PlayerInfo();
    // The client's social id is the player id with "pid" in front, so player 42 counts only if the
    // client says "pid42". Without this comparison, a sign-in that the client hasn't followed yet
    // would already count.
    const bool isSignedIn =
        player && player->Authenticated() && Norvex::Services::Client()->SocialId() == "pid" + player->PlayerId();
    return isSignedIn ? player->PlayerId() : "";
}

Objection IsSignedIn(Tour &tour, const TourArguments &) {
    return Unless(!SignedInPlayer(tour).empty(), "Nobody is signed in");
}

// An empty id asks that nobody be signed in, since the lookup returns an empty text for nobody. If
// 42 is signed in, that question is answered with "The player is 42".
Objection IsSignedInAs(Tour &tour, const std::string &playerId) {
    const std::string player = SignedInPlayer(tour);
    return Unless(player == playerId, player.empty() ? "Nobody is signed in" : "The player is " + player);
}

void RememberPlayer(Tour &tour, const TourArguments &with) {
    // Without this wait an empty id could be remembered, and the later comparison would then hold
    // while nobody is signed in.
    tour.WaitUntil([&] { return IsSignedIn(tour, with); });
    tour.Memory("account").Set("player", SignedInPlayer(tour));
}

Objection IsRememberedPlayer(Tour &tour, const TourArguments &) {
    const Value *remembered = tour.Memory("account").Find("player");
    // A tour that never remembered a player has no question to answer, so this fails instead of
    // returning an objection.
    if (!remembered)
        throw TourFailure("No player has been remembered");
    return IsSignedInAs(tour, std::string(remembered->AsText()));
}

void Befriend(Tour &tour, const TourArguments &with) {
    tour.WaitUntil([&] { return IsSignedIn(tour, with); });
    const auto done =
        Kelvane::WendalSocialGraphSdk::WendalSocialGraph::Service()->AcceptInvite(with.Text(0), "deeplink", "tour");
    tour.WaitUntil([&] { return Unless(done->IsDone(), "The social graph has not answered"); });
}

void PreparePhoneForSignIn(Tour &tour) {
    const Dictionary chosen = tour.Memory("account");
    // Assigned in both cases, so a phone without the choice has no game platform, whatever was set
    // before. Only the key's presence counts, not its value.
    StandIns::GamePlatform::Current().isPresent = chosen.Has("hasPlatform");
    // Unless the tour has asked for the offer, it is passed over as soon as the app is
    // initialized. The service is looked up inside the handler, thus at that moment and not during
    // the preparation.
    if (!chosen.Has("mayRestore"))
        Norvex::RootProjectContext::OnAppInitialized().Add(
            [] { Norvex::ServiceRef<RestoreProgressService>()->PassOver(); });
}

const TourVocabulary
    accountWords("The account",
                 {{"remember the player", "once one is signed in", RememberPlayer},
                  {"make friends with ID", "a player of the backend's people.json", Befriend},
                  {"give the phone a game platform", "from the next start on",
                   [](Tour &tour, const TourArguments &) { tour.Memory("account").Set("hasPlatform", true); }},
                  {"let the game offer to restore progress", "before the first start, which then ends at that popup",
                   [](Tour &tour, const TourArguments &) { tour.Memory("account").Set("mayRestore", true); }}},
                 {{"the player is signed in", "", IsSignedIn},
                  {"nobody is signed in", "", [](Tour &tour, const TourArguments &) { return IsSignedInAs(tour, ""); }},
                  {"the player is signed in as ID", "",
                   [](Tour &tour, const TourArguments &with) { return IsSignedInAs(tour, with.Text(0)); }},
                  {"it is the same player", "as the remembered one", IsRememberedPlayer}},
                 PreparePhoneForSignIn);

}

}
