/*
 * Exchanges the configuration's token with the server inside other requests, steered by oobState.
 * OobBuildRequest turns the state into what the next request carries, and OobProcessResponse hands
 * the token, labels and whitelist that come back to Redeem. The base class reports its progress
 * through SetBusy, SetAck and SetIdle, which move the state on. A poll only provokes an exchange:
 * its own answer puts the callback where OobProcessResponse will find it.
 */
#include "GameServices/configurationv2/OOBConfigurationV2.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace gs::configurationv2 {

void OOBConfigurationV2::OnConstructed() {
    AbstractConfigurationV2::OnConstructed();
    oob.Register(OOB_KEY, *this);
    // The token names the server's changes to this base configuration. Each start asks for it until the cache has one.
    if (cachedBaseFP != baseFP || !cachedToken)
        oobState = OOB_BOOTSTRAP;
}

void OOBConfigurationV2::Poll(PollCallback callback, int32_t timeout) {
    if (RefuseIfBusy(callback))
        return;
    // Settled here, since the same limit serves the request, a failure's result and, through the
    // answer, the later Redeem.
    timeout = timeout < 0 ? DEFAULT_TIMEOUT : timeout;
    conn.Post("nop", Dictionary(),
              {this, [=, this](const Dictionary &envelope) { OnPollAnswer(envelope, callback, timeout); }}, timeout,
              false, true);
}

// Puts the callback into the answer's out-of-band data. It is called when that data is processed, a little later.
void OOBConfigurationV2::OnPollAnswer(const Dictionary &envelope, const PollCallback &callback, int32_t timeout) {
    if (!Lenient<bool>(envelope, "success").value_or(false))
        return Answer(callback, ConfigResult::OfFailedRequest(envelope, timeout));
    const Dictionary offer = DictionaryAt(DictionaryAt(DictionaryAt(envelope, "params"), "_"), OOB_KEY);
    if (!offer)
        return Answer(callback, {ConfigResult::Code::Unchanged});
    // Dictionaries share their content when copied, so this writes into the envelope itself, where
    // OobProcessResponse reads it.
    offer.Set("callback", Value::Box(callback));
    offer.Set("timeout", timeout);
}

Value OOBConfigurationV2::OobBuildRequest() {
    Dictionary request;
    // This state stays, so each request repeats the token and whitelist until the state changes.
    if (oobState == OOB_ACK) {
        if (cachedToken)
            request.Set("at", *cachedToken);
        request.Set("aw", cachedWhitelist.value_or(std::string(ZERO_FPNAME)));
    } else if (oobState == OOB_BOOTSTRAP) {
        request.Set("cmd", "bsp");
        // Asks just once. If no token comes of it, OnConstructed asks again at the next start.
        oobState = OOB_IDLE;
    } else {
        // Idle or busy: null means that there is nothing to tell.
        request = nullptr;
    }
    logger.Debug("oobBuildRequest: rv={0}", request);
    return request;
}

void OOBConfigurationV2::OobProcessResponse(const Value &value) {
    logger.Debug("oobProcessResponse: response={0}", value);
    const Dictionary response = value.AsDictionary();
    // Null if the data came with a request other than a poll.
    const auto callback = Lenient<PollCallback>(response, "callback").value_or(nullptr);
    // Any "e" other than null ends the exchange, even if the answer also has a token.
    if (!ValueAt(response, "e").IsNull()) {
        const Dictionary error = DictionaryAt(response, "e");
        return Answer(callback, {ConfigResult::Code::ConfigServerError, ConfigError::NONE,
                                 Lenient<int32_t>(error, "c").value_or(0), Lenient<std::string>(error, "m")});
    }
    Redeem({Lenient<std::string>(response, "t"), ValueAt(response, "l"), Lenient<std::string>(response, "w")}, callback,
           Lenient<int32_t>(response, "timeout").value_or(-1));
}

void OOBConfigurationV2::Recover(const std::string &key, uint32_t storedVersion, const Dictionary &saved) {
    AbstractConfigurationV2::Recover(key, storedVersion, saved);
    if (storedVersion != 0)
        oobState = OobState(Lenient<int32_t>(saved, "s").value_or(OOB_IDLE));
}

Dictionary OOBConfigurationV2::Persist(const std::string &key) {
    const Dictionary entry = AbstractConfigurationV2::Persist(key);
    entry.Set("s", int32_t(oobState));
    return entry;
}

void OOBConfigurationV2::SetIdle() {
    AbstractConfigurationV2::SetIdle();
    oobState = OOB_IDLE;
}

void OOBConfigurationV2::SetBusy() {
    AbstractConfigurationV2::SetBusy();
    oobState = OOB_BUSY;
}

void OOBConfigurationV2::SetAck() {
    AbstractConfigurationV2::SetAck();
    oobState = OOB_ACK;
}

void OOBConfigurationV2::BeginAnew() {
    // Unlike in the setters above, the state is set first, so the base class's BeginAnew runs with
    // OOB_BOOTSTRAP in place.
    oobState = OOB_BOOTSTRAP;
    AbstractConfigurationV2::BeginAnew();
}

void OOBConfigurationV2::Describe(TypeDescription<OOBConfigurationV2> type) {
    type.Constructor<system::SystemServices &, file::FileSystem &, ConfigCache &, environment::Environment &,
                     persist::DeviceOnlyPersistence &, oob::OOBManager &, net::Network &, connection::Connection &>();
}
DESCRIBED_TYPE(OOBConfigurationV2, "gs.configurationv2.OOBConfigurationV2")

}
