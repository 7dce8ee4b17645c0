#include "StandIns/Phone/Attribution.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace StandIns {

static constinit ProcessWide<Attribution> theAttribution;

Attribution &Attribution::Current() { return theAttribution.Get(); }

class AttributionPlugin final : public Norvex::IAttributionPlugin {
public:
    void addGlobalCallbackParameter(const std::string &key, const std::string &value) override {
        Attribution::Current().parameters[key] = value;
    }
    void initSdk(const Norvex::AttributionConfig &config) override { Attribution::Current().config = config; }
    void onPause(bool isPaused) override { Attribution::Current().isPaused = isPaused; }
    void setCoppaComplianceInDelay(bool isEnabled) override { Attribution::Current().isForChildren = isEnabled; }
    void setPlayStoreKidsComplianceInDelay(bool isEnabled) override { setCoppaComplianceInDelay(isEnabled); }
    void endFirstSessionDelay() override {
        if (Attribution::Current().config)
            Attribution::Current().config->firstSessionDelay = false;
    }
    void trackEvent(const Norvex::AttributionEvent &event) override {
        std::vector<Norvex::AttributionEvent> &events = Attribution::Current().events;
        if (events.size() == Attribution::MostEventsKept)
            events.erase(events.begin());
        events.push_back(event);
    }

    static void Describe(TypeDescription<AttributionPlugin> type) { type.Interface<IAttributionPlugin>(); }
};
DESCRIBED_TYPE(AttributionPlugin, Norvex::IAttributionPlugin::ClassName)

}
