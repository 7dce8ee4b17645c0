/*
 * Builds a debug page on the first DesperateBuyFtueModel and the player's DesperateBuyStats. The
 * step, the purchase flag and the number of ignored offers can be changed there; the settings and
 * the reward are only shown.
 */
#include "Game/OutOfMoves/DesperateBuyConfig.h"
#include "Game/OutOfMoves/DesperateBuyFtueModel.h"
#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Services/Configuration/ConfigService.h"

namespace Tarrowby {

// Shows the conditions for free moves, and how far the player meets them.
MENU_TOOL(DesperateBuyFtueWidget, "Achievement") {
    using Guide = DesperateBuyFtueModel;
    page.Title("Desperate Buy FTUE");
    const auto guide = page.First<Guide>("There is no active DB FTUE achievement model currently.");
    const auto stats = guide.First<DesperateBuyStats>();
    // Reading the step goes through CurrentStep, so looking at the page can end a finished
    // cooldown. Choosing COMPLETE stores the step but doesn't start the cooldown time.
    guide.Choice("Current Step: ", &Guide::DebugGetCurrentStep, &Guide::DebugUpdateCurrentStep);
    stats.Switch("Has purchased DB", &DesperateBuyStats::HasPurchasedDB, &DesperateBuyStats::SetHasPurchasedDB);
    guide.Text("disqualify on DB purchase: {0}", &Guide::DisqualifyOnDBPurchase);
    guide.Text([](const Guide &model) {
        return Format("inclusive level range: {0}-{1}", model.MinLevel(), model.MaxLevel());
    });

    const auto ignores = stats.Row();
    // Makes a handler that keeps its own copy of the number, as it runs long after this call.
    // add(-1) turns 7 into 6.
    const auto add = [](int32_t number) {
        return [number](const DesperateBuyStats &own) { own.SetLifetimeDBIgnores(own.LifetimeDBIgnores() + number); };
    };
    ignores.Text("lifetimeDBIgnores: ");
    ignores.Button("-", add(-1), {.refreshes = {"ignoredLabel"}});
    // The second number is the plain minimum. After a cooldown that ended at 14 ignored offers,
    // "14/10" isn't enough yet: DBIgnoresAtCooldown is added, so 24 are needed. The buttons
    // refresh this field by its name, so the names must match.
    ignores.Field("",
                  [guide](const DesperateBuyStats &own) {
                      return Format("{0}/{1}", own.LifetimeDBIgnores(),
                                    guide.Get() ? guide.Get()->MinLifetimeDBIgnores() : 0);
                  },
                  {.name = "ignoredLabel"});
    ignores.Button("+", add(1), {.refreshes = {"ignoredLabel"}});

    // Without a configuration service this gives null.
    const auto config = guide.Of<DesperateBuyConfig>([] {
        const auto *all = FindFeature<Norvex::ConfigService>();
        return all ? all->Get<DesperateBuyConfig>() : nullptr;
    });
    config.Text("optional ads count as ignored DBs: {0}", &DesperateBuyConfig::optionalAdIncrementsIgnores);
    config.Text("bundles count as ignored DBs: {0}", &DesperateBuyConfig::bundleIncrementsIgnores);
    guide.Text([](const Guide &model) {
        // This is the next gift by the current count, so it may change once one has been given.
        const std::optional<Norvex::RewardModel> reward = model.Reward();
        return Format("reward: {0} {1} Enabled: {2}", reward ? ToText(reward->Quantity) : "", reward ? reward->Key : "",
                      model.RewardEnabled());
    });
}

}
