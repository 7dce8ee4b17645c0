/*
 * Fits a game with one configuration tree to the interface for named documents. Settings are
 * gathered from the tree again at each call, and both of the tree's change signals end in the same
 * ConfigChanged event. A poll sends an empty "nop" request, and its answer only says whether
 * something changed: the new data doesn't pass through this class.
 */
#include "GameServices/configurationv2/DelegatingConfigurationV2.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/APIError.h"
#include "GameServices/configurationv2/ConfigResult.h"
#include "GameServices/configurationv2/ConfigV1Remapper.h"
#include "GameServices/log/Logger.h"

#include <cstdio>

namespace gs::configurationv2 {

void DelegatingConfigurationV2::OnConstructed() {
    // The tree's own change arguments are dropped here, since handlers get a fresh object for
    // either signal.
    configV1.OnChange.Add({this, [this](const ChangeArgs &) { OnConfigV1Change(); }});
    configV1.OnLabelsChange.Add({this, &DelegatingConfigurationV2::OnConfigV1Change});
}

Dictionary DelegatingConfigurationV2::Gs() const { return ConfigV1Remapper(configV1).ToDictionary(); }

void DelegatingConfigurationV2::Poll(PollCallback callback, int32_t timeout) {
    timeout = timeout < 0 ? DEFAULT_POLL_TIMEOUT : timeout;
    const auto onAnswer = [=](const Dictionary &envelope) {
        // A missing or unreadable "success" counts as a failure.
        if (!Lenient<bool>(envelope, "success").value_or(false))
            return callback(ConfigResult::OfFailedRequest(envelope, timeout));
        // Only the presence of "c" in the answer's out-of-band data counts, not its content. An
        // answer without that data is Unchanged.
        const Dictionary outOfBand = DictionaryAt(DictionaryAt(envelope, "params"), "_");
        callback({outOfBand && outOfBand.Has("c") ? ConfigResult::Code::Changed : ConfigResult::Code::Unchanged});
    };
    conn.Post("nop", Dictionary(), {this, onAnswer}, timeout);
}

void DelegatingConfigurationV2::Refuse() { throw APIError("V2 not enabled"); }

void DelegatingConfigurationV2::OnConfigV1Change() {
    RaiseConfigChanged(std::make_shared<configuration::ConfigChangedArgs>(), [](const std::exception_ptr &error) {
        std::puts(Format("onConfigV1Change(): Handler threw exception: {0}", MessageOf(error)).c_str());
        LoggerFactory::GetLogger<DelegatingConfigurationV2>().Error("onConfigV1Change(): Handler threw exception",
                                                                    error);
    });
}

void DelegatingConfigurationV2::Describe(TypeDescription<DelegatingConfigurationV2> type) {
    type.Constructor<configuration::Configuration &, connection::Connection &>();
}
DESCRIBED_TYPE(DelegatingConfigurationV2, "gs.configurationv2.DelegatingConfigurationV2")

}
