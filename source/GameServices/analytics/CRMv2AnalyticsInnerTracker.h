/*
 * Carries the steps of a CRMv2 promotion (seen, clicked, completed) to analytics. Callers use the
 * interface, one method for each step, and the implementation maps the method to its event name
 * and sends all three through PerformTracking, so the events have the same fields.
 */
#pragma once

#include "GameServices/analytics/Analytics.h"

namespace gs::analytics {

// The names serve twice: CRMv2AnalyticsHelper compares its type with them, and they go to
// analytics as the event's id. DefaultAnalytics also looks up sampling ratios by that id, so a
// changed text changes which ratio applies.
struct CRMv2Event {
    static constexpr std::string_view PROMO_CLICKED = "CRM_PROMO_CLICKED";
    static constexpr std::string_view PROMO_COMPLETED = "CRM_PROMO_COMPLETED";
    static constexpr std::string_view PROMO_SEEN = "CRM_PROMO_SEEN";
};

// Tells analytics what the player did with the promotion of a CRMv2 campaign. The custom data may be null, and replaces
// other values under the same keys.
class ICRMv2AnalyticsInnerTracker {
public:
    virtual ~ICRMv2AnalyticsInnerTracker() = default;

    // CRMv2AnalyticsHelper passes its eventId as campaignId, and an empty text as ostrel if the
    // device has none.
    virtual void TrackCRMPromoSeenEvent(const std::string &campaignId, const std::string &promoType,
                                        const std::string &triggerType, const std::string &ostrel,
                                        const Dictionary &customData) = 0;
    virtual void TrackCRMPromoClickedEvent(const std::string &campaignId, const std::string &promoType,
                                           const std::string &triggerType, const std::string &ostrel,
                                           const Dictionary &customData) = 0;
    virtual void TrackCRMPromoCompletedEvent(const std::string &campaignId, const std::string &promoType,
                                             const std::string &triggerType, const std::string &ostrel,
                                             const Dictionary &customData) = 0;
};

// Holds no state of its own besides the reference, so whether an event is queued, sampled out or
// ignored for want of a session is up to Analytics.
class LegacyCRMv2AnalyticsInnerTracker final : public ICRMv2AnalyticsInnerTracker {
public:
    explicit LegacyCRMv2AnalyticsInnerTracker(Analytics &analytics) : analytics(analytics) {}

    void TrackCRMPromoSeenEvent(const std::string &campaignId, const std::string &promoType,
                                const std::string &triggerType, const std::string &ostrel,
                                const Dictionary &customData) override {
        PerformTracking(CRMv2Event::PROMO_SEEN, campaignId, promoType, triggerType, ostrel, customData);
    }
    void TrackCRMPromoClickedEvent(const std::string &campaignId, const std::string &promoType,
                                   const std::string &triggerType, const std::string &ostrel,
                                   const Dictionary &customData) override {
        PerformTracking(CRMv2Event::PROMO_CLICKED, campaignId, promoType, triggerType, ostrel, customData);
    }
    void TrackCRMPromoCompletedEvent(const std::string &campaignId, const std::string &promoType,
                                     const std::string &triggerType, const std::string &ostrel,
                                     const Dictionary &customData) override {
        PerformTracking(CRMv2Event::PROMO_COMPLETED, campaignId, promoType, triggerType, ostrel, customData);
    }

private:
    // The custom data is laid over the four named fields at the same level, so a "promo_type" in
    // it is what gets sent.
    void PerformTracking(std::string_view type, const std::string &campaignId, const std::string &promoType,
                         const std::string &triggerType, const std::string &ostrel, const Dictionary &customData);

    // Not owned, so it has to outlive the tracker.
    Analytics &analytics;
};

}
