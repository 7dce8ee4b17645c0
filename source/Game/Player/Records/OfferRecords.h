#pragma once

#include "Game/Player/StateComponent.h"

// What the player has been offered, and how he wants to pay. Times are Unix seconds.
namespace Tarrowby {

class PaymentLinkConfig;

class OfferData final : public StateComponent {
public:
    // The purchases of an offer that can be bought only a few times.
    class PurchaseStatsEntry : public Norvex::IStateWrapper {
    public:
        using IStateWrapper::IStateWrapper;

        // When the entry is forgotten; 0 is never.
        STORED_KEY(Expiration, "et", int64_t, 0, WriteBack);
        STORED_KEY(PurchaseCount, "pc", int32_t, 0, WriteBack);
    };

    class StarterPack : public Norvex::IStateWrapper {
    public:
        using IStateWrapper::IStateWrapper;

        // The pack on offer: its index, or -1 before the first one, and its start time. If the device's clock was wrong
        // then, EarlyStart corrects this time later, with the help of UnlockedAfter.
        STORED_KEY(LastSeenIndex, "lsi", int32_t, -1, WriteBack);
        STORED_KEY(LastSeenUnlockedTimestamp, "lsut", int64_t, 0, WriteBack);
        STORED_KEY(UnlockedAfter, "lsua", int64_t, 0, WriteBack);
        bool Purchased() const { return GetIntBool("p", false); }
        void SetPurchased(bool value) const { SetIntBool("p", value); }
        bool IsActive() const { return LastSeenIndex() >= 0 && LastSeenUnlockedTimestamp() >= 1 && !Purchased(); }
    };

    OfferData() : StateComponent("offerData") {}
    void Initialize() override;

    STORED_KEY(DesperateBuyCooldownCompleteTimestamp, "despBuyOfferTS", int64_t, 0, WriteBack);
    STORED_KEY(PreLevelOfferCooldownCompleteTimestamp, "preLevelOfferTS", int64_t, 0, WriteBack);
    PurchaseStatsEntry GetPurchaseStatsEntry(const std::string &offerId) const {
        return PurchaseStatsEntry(PurchaseStatsData(), offerId);
    }
    // The ids of live events that weren't loaded yet when their paid offer was granted, such as after a restart.
    STORED_DICTIONARY(PaidEvents, "paidEvents");
    // The number of each reward that was bought for teammates and not sent yet.
    STORED_DICTIONARY(WaitingTeamGifts, "teamGifts");
    StarterPack GetStarterPackOfferData() const { return StarterPack(dict, "starterPackData"); }
    // Forgets the purchases of expired offers. Called at the start, and whenever the configuration of the offers has
    // changed.
    void RemoveExpiredOfferIds() const;

private:
    STORED_DICTIONARY(PurchaseStatsData, "purchaseStatsData");
};

class PaymentLinkData final : public StateComponent {
public:
    PaymentLinkData() : StateComponent("paymentLink") {}

    // The settings for payment on the web; null if there are none.
    static const PaymentLinkConfig *Config();
    // Whether the player pays on the web. The first call stores the configuration's default as his choice.
    bool UsePaymentLinks() const;
    void SetUsePaymentLinks(bool value) const { SetIntBool("usePaymentLinks", value); }
};

}
