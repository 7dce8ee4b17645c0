#pragma once

#include "GameServices/ClientFixture.h"
#include "GameServices/async/AsyncOpHelper.h"

#include "Foundation/Describe.h"

#include <deque>

namespace gs {

// Keeps each operation until the test answers it.
struct ScriptedOperations final : async::AsyncOpManager {
    struct Asked {
        // "name {parameters}"
        std::string text;
        AsyncOpCallback callback;
    };
    std::shared_ptr<async::AsyncOpHandler> AsyncOp(std::string_view name, const Dictionary &params,
                                                   AsyncOpCallback callback) override {
        asked.push_back({std::string(name) + " " + Json::Stringify(params), std::move(callback)});
        return nullptr;
    }
    static void Describe(TypeDescription<ScriptedOperations> type) { type.Constructor<>(); }

    std::deque<Asked> asked;
};

// Base of the tests for operations that the stand-in backend lacks: the test itself answers them.
class ScriptedOperationsTest : public GSClientTest {
protected:
    ScriptedOperationsTest() { Use("gs.async.AsyncOpManager", "Tests.ScriptedOperations"); }

    std::deque<ScriptedOperations::Asked> &Asked() {
        return dynamic_cast<ScriptedOperations &>(Service<async::AsyncOpManager>()).asked;
    }
    // Answers the oldest operation, in relaxed JSON, and returns that operation's text.
    std::string Answer(std::string_view response) {
        if (Asked().empty())
            return "nothing";
        const ScriptedOperations::Asked oldest = Asked().front();
        Asked().pop_front();
        oldest.callback(Tree(response));
        return oldest.text;
    }
    // What the callbacks below were told since the last call: results as JSON, and the messages of errors.
    std::string Heard() { return std::exchange(heard, ""); }

    std::string heard;
    const async::Success success = [this](const Dictionary &result) { heard += Json::Stringify(result); };
    const async::Failure failure = [this](const APIError &error) { heard += error.what(); };
};

}
