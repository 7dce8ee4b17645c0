/*
 * Draws a coin by chances that depend on the level's length and the goals left, tosses it, and
 * reports the result as task events. TryGenerateCoinFlip is the main path: MayOffer checks the
 * limits, SelectCoin rolls, GenerateCoinFlipOfferData tosses, Track reports, and then the counts
 * go up. A coin set with SetDebugInfo replaces that path with TryGenerateSpecificCoin, which
 * neither reports nor counts. The counts and the forced coin last until ResetAttempt.
 */
#include "Game/OutOfMoves/CoinFlipService.h"

#include "Game/Events/TaskEvents.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/User.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"
#include "Foundation/Text.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

// Can be null, which IsEnabled tests. SelectCoin and CalculateDisplayProbability dereference the
// result, so they need a configuration to be there.
const CoinFlipConfig *CoinFlipService::Config() { return Services::Config()->Get<CoinFlipConfig>(); }

bool CoinFlipService::IsEnabled() const {
    const CoinFlipConfig *config = Config();
    return config && config->Enabled && ServiceRef<FeatureService>()->IsBundleOnlyFeatureReady("CoinFlip", false) &&
           ServiceRef<User>()->UnlockedLevel() >= config->MinLevel;
}

// Clears the forced coin as well, so a developer has to set it again for each attempt.
void CoinFlipService::ResetAttempt() {
    coinFlipAttempts = awardedCoinFlipMoves = 0;
    SetDebugInfo({}, false);
}

// An empty coinId means that no coin is forced. Using a forced coin doesn't clear it, so it comes
// back at every offer of the attempt.
void CoinFlipService::SetDebugInfo(std::string coinId, bool landedHeads) {
    debugCoinId = std::move(coinId);
    debugLandedHeads = landedHeads;
}

// --- Probability of the offer ---

float CoinFlipService::CalculateDisplayProbability(const CoinDefinition &coinDefinition, int32_t initialMoves,
                                                   float goalRemaining) const {
    const CoinFlipConfig &config = *Config();
    // The logarithm is the natural one. With 20 initial moves, half of the goals left, A = 0.1, B
    // = 0.2 and a multiplier of 1, this gives ln(10) * 0.1 + 0.2, about 0.43.
    const float probability = (std::log(float(initialMoves) * goalRemaining) * coinDefinition.A + coinDefinition.B) *
                              config.GlobalProbabilityMultiplier;
    // The limits apply after the multiplier, so even a multiplier of 0 leaves each coin its
    // minimum chance.
    if (probability < config.MinimumDisplayProbability)
        return config.MinimumDisplayProbability;
    return std::min(probability, config.MaximumDisplayProbability);
}

// Each coin gets a roll of its own, so the order of the configuration matters. If the last coin
// has a chance of 0.2 and the one before it 0.5, they are selected in 20% and 0.8 * 0.5 = 40% of
// the cases, and in the other 40% the search goes on or ends without a coin.
CoinFlipService::CoinSelectionResult CoinFlipService::SelectCoin(int32_t initialMoves, float goalRemaining) const {
    CoinSelectionResult result;
    const std::vector<CoinDefinition> &coins = Config()->CoinDefinitions;
    for (auto coin = coins.rbegin(); coin != coins.rend() && !result.SelectedCoin; ++coin) {
        if (!coin->Enabled)
            continue;
        const float probability = CalculateDisplayProbability(*coin, initialMoves, goalRemaining);
        // Both lists grow together, so an index means the same coin in each. The selected coin is
        // the last entry; disabled coins don't appear.
        result.RolledCoinIds.push_back(coin->Id);
        result.RolledCoinChances.push_back(ToText(probability));
        // Chances from 1 up and from 0 down are settled without a draw, so they don't depend on
        // the end values of NextFloat.
        if (probability >= 1 || (probability > 0 && SharedRandom().NextFloat() < probability)) {
            result.SelectedCoin = *coin;
            result.SelectedDisplayProbability = probability;
        }
    }
    return result;
}

// Needs a selection with a coin, which TryGenerateCoinFlip checks beforehand.
CoinFlipService::CoinFlipOfferData CoinFlipService::GenerateCoinFlipOfferData(const CoinSelectionResult &selection) {
    CoinFlipOfferData offer;
    offer.CoinDefinition = Require(selection.SelectedCoin, "coin");
    // Both sides are equally likely for every coin. Coins differ in what the sides give, and a
    // side that gives 0 moves makes an offer without an award.
    offer.LandedHeads = SharedRandom().NextFloat() < 0.5f;
    offer.AwardedMoves = offer.LandedHeads ? offer.CoinDefinition.HeadsMoves : offer.CoinDefinition.TailsMoves;
    offer.DisplayProbability = selection.SelectedDisplayProbability;
    offer.RolledCoinIds = selection.RolledCoinIds;
    offer.RolledCoinChances = selection.RolledCoinChances;
    return offer;
}

// --- Offering a coin ---

bool CoinFlipService::MayOffer(std::string_view method) const {
    // This has to come first: it also proves that there is a configuration to dereference below.
    if (!IsEnabled())
        return false;
    const CoinFlipConfig &config = *Config();
    // A limit of 0 or less means no limit. With a limit of 2, coins are offered at counts 0 and 1
    // and refused at 2.
    if (config.CoinFlipsPerLevelAttempt > 0 && coinFlipAttempts >= config.CoinFlipsPerLevelAttempt)
        return false;
    if (!config.CoinDefinitions.empty())
        return true;
    Services::GetLogger<CoinFlipService>().Warn("CoinFlipService {0} failed: no coins configured.", method);
    return false;
}

bool CoinFlipService::TryGenerateCoinFlip(int32_t initialMoves, float goalRemaining,
                                          CoinFlipOfferData &outCoinFlipOfferData) {
    // An unknown id makes this return false; there is no fallback to a random coin. MayOffer still
    // applies to a forced coin.
    if (!debugCoinId.empty())
        return TryGenerateSpecificCoin(debugCoinId, debugLandedHeads, outCoinFlipOfferData);
    if (!MayOffer("TryGenerateCoinFlip"))
        return false;
    const CoinSelectionResult selection = SelectCoin(initialMoves, goalRemaining);
    if (!selection.HasSelectedCoin())
        return false;
    outCoinFlipOfferData = GenerateCoinFlipOfferData(selection);
    // Track must run before the count goes up, because it recognises the attempt's first coin by a
    // count of 0.
    Track(outCoinFlipOfferData);
    ++coinFlipAttempts;
    awardedCoinFlipMoves += outCoinFlipOfferData.AwardedMoves;
    return true;
}

bool CoinFlipService::TryGenerateSpecificCoin(const std::string &coinId, bool landedHeads,
                                              CoinFlipOfferData &outCoinFlipOfferData) {
    if (!MayOffer("TryGenerateSpecificCoin"))
        return false;
    const std::vector<CoinDefinition> &coins = Config()->CoinDefinitions;
    // Takes the first coin with this id and ignores its Enabled flag, so a disabled coin can be
    // tried out too.
    const auto coin = std::ranges::find(coins, coinId, &CoinDefinition::Id);
    if (coin == coins.end())
        return false;
    // Empties the lists of rolled coins that an earlier offer may have left in the caller's
    // object.
    outCoinFlipOfferData = {};
    outCoinFlipOfferData.CoinDefinition = *coin;
    outCoinFlipOfferData.LandedHeads = landedHeads;
    outCoinFlipOfferData.AwardedMoves = landedHeads ? coin->HeadsMoves : coin->TailsMoves;
    outCoinFlipOfferData.DisplayProbability = 1;
    return true;
}

void CoinFlipService::Track(const CoinFlipOfferData &offer) const {
    const std::map<std::string, std::string> common = {
        {"score", ToText(offer.DisplayProbability)},
        {"room_id", ToText(ServiceRef<User>()->CurrentLevel)},
        {"attempt", ToText(LevelAttemptsHelper::GetCurrentLevelAttemptsForDb())}};
    // The task starts once per attempt, with the first counted coin. Later coins only send
    // updates.
    if (coinFlipAttempts == 0) {
        GenericTaskStartEvent start;
        start.EventId = EVENT_ID;
        start.data = common;
        Services::Event()->Dispatch(start);
    }
    GenericTaskUpdateEvent update;
    update.EventId = EVENT_ID;
    update.data = common;
    // The ids and chances are joined in the order of the rolls, so they can be matched by
    // position. Heads is sent as "0" and tails as "1", and "coin_flips" is 0 for the first coin.
    update.data->insert({{"coin", Join(",", offer.RolledCoinIds)},
                         {"chance", Join(",", offer.RolledCoinChances)},
                         {"side", offer.LandedHeads ? "0" : "1"},
                         {"moves", ToText(offer.AwardedMoves)},
                         {"parameters", Format("$[a:{0}, b:{1}]", offer.CoinDefinition.A, offer.CoinDefinition.B)},
                         {"coin_flips", ToText(coinFlipAttempts)}});
    Services::Event()->Dispatch(update);
}

void CoinFlipService::Describe(TypeDescription<CoinFlipService>) {}
DESCRIBED_TYPE(CoinFlipService, "Tarrowby.CoinFlipService")

}
