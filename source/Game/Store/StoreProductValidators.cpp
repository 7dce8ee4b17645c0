/*
 * Decides which products and sections the store shows. StoreEntryValidator checks the restrictions
 * that a layout carries as text, such as payer type, money spent, platform and quest, and then
 * whether the item helps a player who is short of something. Most product rules build on it and
 * add a condition of their own, while the adverts, the lives requests and the "more" button skip
 * it. Services are looked up at each check, and where one is missing, the condition that needs it
 * mostly fails. Section rules form a separate, simpler group at the end.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/DailySpinner/IDailySpinnerManager.h"
#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/Hearts.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/Offers/Offers.h"
#include "Game/Store/Offers/RemainingOffer.h"
#include "Game/Store/StoreContent.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Platform.h"
#include "WendalPlayerProfileSdk/IWendalPlayerProfile.h"

// The conditions for showing a product or section in the store.
namespace Tarrowby {

using namespace Norvex;
using Store::StoreProductLayoutFieldKeys;
using Product = ProductContentContext;

// Null if there is no user, or the user has no inventory; callers must check.
static Inventory *PlayersInventory() {
    const User *user = FindService<User>();
    return user ? user->GetComponent<Inventory>() : nullptr;
}

// Adds up all rewards with this key, since a bundle may list one more than once: coins 100, a
// booster and coins 50 give 150 for coins. The result is 0 if the key doesn't occur.
static int64_t SumOf(const RewardModels &rewards, std::string_view key) {
    int64_t sum = 0;
    for (const RewardModel &reward : rewards)
        sum += reward.Key == key ? reward.Quantity : 0;
    return sum;
}

// --- Restrictions by the layout's data, and by what the player lacks ---

class StoreEntryValidator : public AbstractStoreProductValidator {
public:
    static constexpr std::string_view True = "true";

    // Values of PayerRestriction: who may see the product.
    static constexpr std::string_view Payer = "payer";
    static constexpr std::string_view NonPayer = "nonPayer";
    static constexpr std::string_view LapsedPayer = "lapsedPayer";
    static constexpr std::string_view Neutral = "neutral";
    static constexpr std::string_view Any = "any";
    static constexpr std::string_view PayerOrLapsedPayer = "payerOrLapsedPayer";
    static constexpr std::string_view NonPayerOrLapsedPayer = "nonPayerOrLapsedPayer";

    // Values of PlatformRestriction: on which devices the product is shown.
    static constexpr std::string_view Web = "web";
    static constexpr std::string_view Ios = "ios";
    static constexpr std::string_view Android = "android";
    static constexpr std::string_view Amazon = "amazon";
    static constexpr std::string_view Mobile = "mobile";
    static constexpr std::string_view Flexion = "flexion";

    bool IsDataValid(const Product *const &context) override {
        // No context means that there is nothing to restrict. Derived classes that need the
        // context must therefore check it themselves, even after this returned true.
        if (!context)
            return true;
        // Comes before the look at the layout, so that even a product without restrictions stays
        // hidden behind the button.
        if (context->BlockedByMoreButton)
            return false;
        // A layout without data skips all the checks below, including the one for a player who is
        // short.
        if (!context->ProductLayout || context->ProductLayout->layoutData.empty())
            return true;
        const StoreProductLayout &layout = *context->ProductLayout;
        // The order matters: PassesLargestCoinPurchase uses the purchase statistics unchecked, and
        // relies on PassesPayerRestrictions having failed first if there are none.
        return PassesPayerRestrictions(layout) && PassesLargestCoinPurchase(layout) && PassesPlatform(layout) &&
               PassesQuest(layout) && HelpsAPlayerWhoIsShort(*context);
    }

    static void Describe(TypeDescription<StoreEntryValidator> type) { type.Base<AbstractStoreProductValidator>(); }

private:
    // Empty if there is no user or the user has no statistics.
    static std::optional<PurchaseStats> Purchases() {
        const User *user = FindService<User>();
        const Stats *stats = user ? user->GetComponent<Stats>() : nullptr;
        return stats ? std::optional(stats->Purchase()) : std::nullopt;
    }
    // The lower limit is included and the upper one is not: with 5 and 10, the value 5 passes and
    // 10 doesn't. Neighbouring ranges such as 0 to 5 and 5 to 10 thus never show both products for
    // one value.
    static bool IsInRange(const StoreProductLayout &layout, std::string_view min, std::string_view max, float value) {
        constexpr float unlimited = std::numeric_limits<float>::max();
        // A limit that isn't set lets every value pass.
        return TryParse<float>(layout.Text(min)).value_or(0) <= value &&
               value < TryParse<float>(layout.Text(max)).value_or(unlimited);
    }

    static bool IsPayerTypeWanted(const std::string &restriction, PayerType payer) {
        if (restriction == NonPayer)
            return payer == PayerType::NonPayer;
        if (restriction == LapsedPayer)
            return payer == PayerType::Lapsed;
        if (restriction == Payer)
            return payer == PayerType::Active;
        if (restriction == Neutral)
            return payer == PayerType::Neutral;
        // No restriction and `any` pass silently. A value that none of the branches above handles
        // is logged, and lets the product pass.
        if (!restriction.empty() && restriction != Any) {
            Services::GetLogger<StoreEntryValidator>().Error(
                "Cannot handle payerRestriction {0} in StoreEntryValidator", restriction);
        }
        return true;
    }
    static bool PassesPayerRestrictions(const StoreProductLayout &layout) {
        using Keys = StoreProductLayoutFieldKeys;
        const std::optional<PurchaseStats> purchases = Purchases();
        // Without statistics the payer type is unknown, so the product is hidden, even if its
        // layout restricts something else.
        if (!purchases)
            return false;
        const PayerType payer = purchases->PayerType();
        if (!IsPayerTypeWanted(layout.Text(Keys::PayerRestriction), payer))
            return false;
        const auto *settings = FindConfig<WendalSmallFeatureConfig>();
        // A neutral payer is judged by the configured amount instead of the last purchase. Without
        // that configuration, the last purchase counts for neutral payers too.
        const float spent = payer == PayerType::Neutral && settings ? settings->neutralPayerTypeValue
                                                                    : purchases->LastPurchaseDollarSpent();
        // Negation turns the range inside out: with limits 5 and 10, an amount of 7 now fails and
        // 12 passes. The text is lower-cased and only has to contain "true", so "True" works as
        // well. Negating without any limits hides the product from ordinary amounts such as 0 or
        // 7, since they are all in range.
        const bool isNegated = ToLower(layout.Text(Keys::NegateMinMaxDollarsSpent)).find(True) != std::string::npos;
        return IsInRange(layout, Keys::MinDollarsSpent, Keys::MaxDollarsSpent, spent) != isNegated;
    }
    static bool PassesLargestCoinPurchase(const StoreProductLayout &layout) {
        // Purchases() is dereferenced without a check; see the order of calls in IsDataValid.
        return IsInRange(layout, StoreProductLayoutFieldKeys::MinCoinAmountPurchased,
                         StoreProductLayoutFieldKeys::MaxCoinAmountPurchased,
                         Purchases()->LargestCoinAmountPurchased());
    }

    static bool PassesPlatform(const StoreProductLayout &layout) {
        constexpr std::pair<std::string_view, bool> platforms[] = {
            {Web, Platform::IsWeb},       {Ios, Platform::IsIOS},       {Android, Platform::IsAndroid},
            {Amazon, Platform::IsAmazon}, {Mobile, Platform::IsMobile}, {Flexion, Platform::IsFlexion}};
        const std::string wanted = layout.Text(StoreProductLayoutFieldKeys::PlatformRestriction);
        // Fails only if the layout names a platform of the table that isn't the current one. An
        // empty or unknown name matches no row, and so passes everywhere.
        return std::ranges::none_of(platforms, [&](const auto &each) { return each.first == wanted && !each.second; });
    }

    // Whether the quest that the layout names by its class is active. True if the layout names none.
    static bool PassesQuest(const StoreProductLayout &layout) {
        const std::string name = layout.Text(StoreProductLayoutFieldKeys::QuestActive);
        if (name.empty())
            return true;
        const IQuestModelManager *quests = FindService<IQuestModelManager>();
        // A quest that isn't found, or isn't an IQuestModel, becomes null here, and then counts as
        // not active.
        const auto *quest = quests ? dynamic_cast<IQuestModel *>(quests->GetFirstByTypeName(name)) : nullptr;
        return quest && quest->IsActive();
    }

    // Applies only to hard items in a store with a context; anything else passes. The item has to
    // fill the gap in coins or contain the reward that the player ran out of.
    static bool HelpsAPlayerWhoIsShort(const Product &context) {
        const auto *item = dynamic_cast<const HardStoreItem *>(context.Item.get());
        if (!item || !context.StoreContext)
            return true;
        const std::string wanted = context.StoreContext->InsufficientFundsTargetName();
        // Without a target reward the first half is already true, so the name of the missing
        // reward only matters when a target is set.
        return ReachesTarget(*item, context.StoreContext->TargetReward()) ||
               (!wanted.empty() && std::ranges::count(item->Rewards, wanted, &RewardModel::Key) > 0);
    }
    static bool ReachesTarget(const HardStoreItem &item, const IStoreContext::Reward &target) {
        if (!target)
            return true;
        const Inventory *inventory = PlayersInventory();
        const ICurrency *coins = inventory ? inventory->GetCurrency(Store::Currencies::COINS) : nullptr;
        // Coins in the bundle and coins in hand count together. If the target needs 900 and the
        // player has 200, a bundle of 700 passes and one of 500 doesn't. A player without an
        // inventory counts as having 0.
        return SumOf(item.Rewards, Store::Currencies::COINS) + (coins ? coins->Quantity() : 0) >= target->Quantity;
    }
};
DESCRIBED_TYPE(StoreEntryValidator, "Tarrowby.StoreEntryValidator")

// A StoreEntryValidator that also checks the product by Self::Holds.
template <typename Self>
struct StoreEntryRule : StoreEntryValidator {
    using RuleBase = StoreEntryValidator;
    // The common restrictions come first, so Self::Holds isn't asked about a product that they
    // already reject.
    bool IsDataValid(const Product *const &context) override {
        return StoreEntryValidator::IsDataValid(context) && AskRule(&Self::Holds, context);
    }
};

// --- Kinds of products ---

// Valid if none of the product's boosters is locked for the player or on sale in a happy hour.
class BundleBoosterValidator : public StoreEntryValidator {
public:
    bool IsDataValid(const Product *const &context) override {
        const IStoreItemProvider *items = StoreContentContext::StoreItemProvider();
        std::shared_ptr<SoftStoreItem> item;
        // The context is tested first, because the base class accepts null. Only soft items are
        // searched, so a product that exists just as a hard item fails here.
        return context && StoreEntryValidator::IsDataValid(context) && context->ProductLayout && items &&
               items->TryGetItem(context->ProductLayout->storeProductId, item) && !HoldsLockedBooster(*item) &&
               PassesHappyHourCheck(*item);
    }

    static void Describe(TypeDescription<BundleBoosterValidator> type) { type.Base<StoreEntryValidator>(); }

protected:
    // The hook that BundleHappyHourValidator turns round. For the same item exactly one of the two
    // answers is true, so a booster bundle moves from one kind of row to the other when the sale
    // starts.
    virtual bool PassesHappyHourCheck(const IStorePurchasable &item) { return !IsOnHappyHourSale(item); }
    static bool IsOnHappyHourSale(const IStorePurchasable &item) {
        const IHappyHourHelper *sale = FindService<IHappyHourHelper>();
        // No helper counts as no sale: ordinary booster bundles then pass this step, and happy
        // hour bundles fail.
        return sale && sale->DoesPurchasableContainHappyHourItems(item);
    }

private:
    static bool HoldsLockedBooster(const SoftStoreItem &item) {
        const Inventory *inventory = PlayersInventory();
        return std::ranges::any_of(item.Rewards, [&](const RewardModel &reward) {
            // Rewards that aren't boosters have no entry to be locked, so they don't hide the
            // bundle. Neither does anything if there is no inventory.
            const IBooster *booster = inventory ? inventory->Boosters()[reward.Key] : nullptr;
            return booster && booster->IsLocked();
        });
    }
};
DESCRIBED_TYPE(BundleBoosterValidator, "Tarrowby.BundleBoosterValidator")

class BundleHappyHourValidator final : public BundleBoosterValidator {
public:
    static void Describe(TypeDescription<BundleHappyHourValidator> type) { type.Base<BundleBoosterValidator>(); }

private:
    bool PassesHappyHourCheck(const IStorePurchasable &item) override { return IsOnHappyHourSale(item); }
};
DESCRIBED_TYPE(BundleHappyHourValidator, "Tarrowby.BundleHappyHourValidator")

// Valid if the bundle has a title, and the player has reached the levels of all its timed rewards.
class BundleLargeValidator : public StoreEntryValidator {
public:
    bool IsDataValid(const Product *const &context) override {
        // The context is tested again after the base check, which lets null pass. A bundle without
        // rewards meets the last condition, as there is nothing to be out of reach.
        return StoreEntryValidator::IsDataValid(context) && context && context->ProductLayout &&
               !context->ProductLayout->TitleKey().empty() && context->Item &&
               std::ranges::all_of(context->Item->Rewards, IsOfferedAtThisLevel);
    }

    static void Describe(TypeDescription<BundleLargeValidator> type) { type.Base<StoreEntryValidator>(); }

private:
    static bool IsOfferedAtThisLevel(const RewardModel &reward) {
        IRewardService *rewards = FindService<IRewardService>();
        // A reward that is unknown or not timed becomes null here, and is offered at any level.
        // For a timed reward with a minimum level of 20, a player at 19 fails and one at 20
        // passes.
        const auto *timed = rewards ? dynamic_cast<TimedReward *>(rewards->GetReward(reward.Key)) : nullptr;
        return !timed || timed->MinLevel() <= PlayersUnlockedLevel();
    }
};
DESCRIBED_TYPE(BundleLargeValidator, "Tarrowby.BundleLargeValidator")

// Never valid: there are no such bundles.
class BundlePetsValidator final : public BundleLargeValidator {
public:
    bool IsDataValid(const Product *const &) override { return false; }
    static void Describe(TypeDescription<BundlePetsValidator> type) { type.Base<BundleLargeValidator>(); }
};
DESCRIBED_TYPE(BundlePetsValidator, "Tarrowby.BundlePetsValidator")

// Valid if the season's theme has a look for the bundle.
class BundleThemedValidator final : public BundleLargeValidator {
public:
    bool IsDataValid(const Product *const &context) override {
        const IThemeService *themes = FindService<IThemeService>();
        // The requirements of a large bundle hold here too. The theme must be active and its data
        // ready before the mapping is asked for.
        return BundleLargeValidator::IsDataValid(context) && themes && themes->IsThemeActive() &&
               themes->IsThemeDataReady() && themeDataName &&
               themes->ThemeDataMappingExists(std::string(themeDataName->Name()));
    }
    static void Describe(TypeDescription<BundleThemedValidator> type) {
        type.Base<BundleLargeValidator>().Fields<&BundleThemedValidator::themeDataName>();
    }

private:
    // Filled in from the described fields. While it is null, the validator rejects every bundle.
    const Type *themeDataName = nullptr;
};
DESCRIBED_TYPE(BundleThemedValidator, "Tarrowby.BundleThemedValidator")

// Valid if the bundle has exactly the hearts that the player lacks.
RULE_VALIDATOR(BundleLivesValidator, StoreEntryRule, const Product &context) {
    const Inventory *inventory = PlayersInventory();
    const auto *hearts =
        inventory ? dynamic_cast<const Hearts *>(inventory->GetCurrency(Store::Currencies::HEARTS)) : nullptr;
    // An exact match, not a minimum: with modifiers of 2 and 5 hearts missing, only a bundle of 3
    // hearts passes, and one of 4 doesn't. Usually one bundle out of a row of sizes is thus shown,
    // and none at all if no size fits.
    return context.Item && hearts &&
           hearts->HeartsRemainingUntilHardCap() ==
               SumOf(context.Item->Rewards, Store::Currencies::HEARTS) + Hearts::MaxHeartsModifiers();
}

// Valid unless the player has already bought the offer as often as allowed.
RULE_VALIDATOR(BundleOfferValidator, StoreEntryRule, const Product &context) {
    // Any other kind of layout becomes null here, so it has no requirements and the product is
    // hidden.
    const auto *layout = dynamic_cast<const OffersProductLayout *>(context.ProductLayout.get());
    auto *offers = FindConfig<OffersConfig>();
    const OfferRequirements *requirements =
        layout && offers ? offers->TryGetOfferRequirements(layout->OfferId) : nullptr;
    // Requirements are tested first because RemainingOffer is built from them.
    return requirements && !RemainingOffer(requirements, layout->OfferId).IsSoldOut();
}

// Valid if the product is the current starter pack.
RULE_VALIDATOR(BundleStarterPackOfferValidator, StoreEntryRule, const Product &context) {
    const ITimeboxService *timeboxes = FindService<ITimeboxService>();
    const auto timebox = timeboxes ? timeboxes->GetEvent(StarterPackOffer::TIMEBOX_ID) : nullptr;
    const IOffersManager *offers = FindService<IOffersManager>();
    // All of these are needed: the starter pack is shown only while its timebox is active.
    if (!context.ProductLayout || !timebox || !timebox->IsActive() || !offers)
        return false;
    const auto *pack = dynamic_cast<StarterPackOffer *>(offers->TryGetOffer(OfferType::STARTER_PACK_OFFER));
    const OfferRequirements *requirements = pack ? pack->GetCurrentStarterPackReqs() : nullptr;
    // The manager knows one current pack, so the layouts of earlier or later packs fail this
    // comparison.
    return requirements && requirements->offersProductLayout.productLayoutId == context.ProductLayout->productLayoutId;
}

// Valid if the catalogue has the product.
RULE_VALIDATOR(StoreSkuValidator, StoreEntryRule, const Product &context) {
    const IStoreItemProvider *items = StoreContentContext::StoreItemProvider();
    std::shared_ptr<HardStoreItem> hard;
    std::shared_ptr<SoftStoreItem> soft;
    // The soft items are searched only if no hard item has the id. The items found are dropped, so
    // no clones are asked for.
    return context.ProductLayout && items &&
           (items->TryGetItem(context.ProductLayout->storeProductId, hard) ||
            items->TryGetItem(context.ProductLayout->storeProductId, soft));
}

// Valid if the player has a profile and may use teams.
class RequestAndSendLivesValidator final : public StoreEntryValidator {
public:
    // Doesn't call the base check, so the layout's restrictions have no effect here, and the
    // context may be null.
    bool IsDataValid(const Product *const &) override {
        const auto *profiles = FindService<Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile>();
        const auto self = profiles ? profiles->MyPlayer() : nullptr;
        return self && !self->Id.empty() && IAgeGateService::IsGranted(AgePermission::ClubsTeams);
    }
    static void Describe(TypeDescription<RequestAndSendLivesValidator> type) { type.Base<StoreEntryValidator>(); }
};
DESCRIBED_TYPE(RequestAndSendLivesValidator, "Tarrowby.RequestAndSendLivesValidator")

// Valid if an advert can be played. Each check sets the adverts' placement, and if valid reports that the button was
// shown.
class VideoAdLivesValidator final : public StoreEntryValidator {
public:
    bool IsDataValid(const Product *const &) override {
        IVideoAdService *adverts = FindService<IVideoAdService>();
        if (!adverts)
            return false;
        // Has to come before CanPlay, which is asked with this placement set. The placement stays
        // set even if the answer is no.
        adverts->SetPlacement(WendalVideoAdsPlacements::OOL, true);
        if (!adverts->CanPlay())
            return false;
        // Reached on every successful check, so checking twice reports the button twice. The
        // layout's restrictions aren't looked at here either.
        adverts->DispatchAdButtonShowed();
        return true;
    }
    static void Describe(TypeDescription<VideoAdLivesValidator> type) { type.Base<StoreEntryValidator>(); }
};
DESCRIBED_TYPE(VideoAdLivesValidator, "Tarrowby.VideoAdLivesValidator")

template <typename Self>
using ProductRule = DataRule<Self, AbstractStoreProductValidator, const Product>;
// Builds on AbstractStoreProductValidator directly, so BlockedByMoreButton can't hide the button
// itself. SetTargetSectionToShow clears the flag, and with it this row.
RULE_VALIDATOR(MoreButtonValidator, ProductRule, const Product &context) {
    return context.StoreContext && context.StoreContext->ShowMoreButton();
}

// --- Sections ---

template <typename Self>
using SectionRule = DataRule<Self, AbstractStoreSectionValidator, const SectionContentContext>;

// Bound to the store named in the context: in any other store the section stays hidden, even while
// the spinner is enabled.
RULE_VALIDATOR(SectionDailySpinnerValidator, SectionRule, const SectionContentContext &context) {
    const IDailySpinnerManager *spinner = FindService<IDailySpinnerManager>();
    return context.StoreContext && context.StoreContext->Store() == Store::Type::DAILY_SPINS && spinner &&
           spinner->SpinnerEnabled();
}
// Needs nothing from the section's context: the sale alone decides, and a missing helper counts as
// no sale.
RULE_VALIDATOR(SectionHappyHourValidator, SectionRule, ) {
    const IHappyHourHelper *sale = FindService<IHappyHourHelper>();
    return sale && sale->IsHappyHourActive();
}
// Asks only for a layout; whether the section has any products isn't checked here.
RULE_VALIDATOR(StoreSectionValidator, SectionRule, const SectionContentContext &context) {
    return context.SectionLayout != nullptr;
}

// Never valid, whatever `productLayoutId` says: what depends on it stays switched off.
class SaleValidator final : public AssetValidator {
public:
    bool IsValid() override { return false; }
    static void Describe(TypeDescription<SaleValidator> type) {
        type.Base<AssetValidator>().Fields<&SaleValidator::productLayoutId>();
    }

private:
    std::string productLayoutId;
};
DESCRIBED_TYPE(SaleValidator, "Tarrowby.SaleValidator")

}
