/*
 * Checks how the editor calls project functions by name. PexlarFuncRPC holds a function name and a
 * namespace key; the configuration maps the key to a described type, and the hook marked on that
 * type is run with a list of values. Return values and failures both come back in a PexlarError.
 * The fixture has to install its configuration before a call, and the last test uses the same
 * configuration to look up asset types.
 */
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Plugins/Hooks.h"

#include <gtest/gtest.h>

using namespace LevelEditor;

namespace {

struct LevelHooks {
    static std::string Greet(const std::string &name, int32_t times) { return name + std::to_string(times); }
    static void Validate(const std::shared_ptr<PexlarError> &result) { result->SetException("no goal"); }
    static void Fail() { throw Error("broken"); }

    static void Describe(TypeDescription<LevelHooks> type) {
        // A call by name finds a function through this mark, so a new hook has to be listed here.
        type.Mark(Hooks<&LevelHooks::Greet, &LevelHooks::Validate, &LevelHooks::Fail>());
    }
};
DESCRIBED_TYPE(LevelHooks, "Tests.LevelHooks")

class HooksTest : public testing::Test {
protected:
    HooksTest() {
        main->namespaces.namespaceList = {{.key = "Levels", .typeNamespace = "Tests.LevelHooks"}};
        config->configDB = {main.get()};
        PexlarConfig::SetInstance(config.get());
    }

    // Declared before config, which points to it, and therefore destroyed after it.
    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
};

}

TEST_F(HooksTest, CallsByNameAndAnswersWithWhatCameOfIt) {
    const PexlarError greeting = PexlarFuncRPC{"Greet", "Levels"}.ExecuteStatic({"Robin", 3});
    EXPECT_TRUE(greeting.NoError());
    EXPECT_EQ(greeting.data, Value("Robin3"));

    // The hook writes into this shared object. The call itself succeeds even though the validation
    // fails, so there are two results to check.
    const auto result = std::make_shared<PexlarError>(PexlarError::ErrorContext::AssetValidation);
    EXPECT_TRUE((PexlarFuncRPC{"Validate", "Levels"}.ExecuteStatic({Value::Box(result)}).NoError()));
    EXPECT_EQ(result->ErrorMessage(), "AssetValidation: Exception: no goal");
}

TEST_F(HooksTest, WhateverGoesWrongIsAResult) {
    // Messages are compared by their beginning, since a stack text may follow.
    const struct {
        PexlarFuncRPC call;
        std::vector<Value> arguments;
        std::string_view message;
    } cases[] = {
        {{"Greet"}, {}, "Exception: No namespace info defined: <None>"},
        {{"Missing", "Levels"}, {}, "InvokeFunction: Exception: Tests.LevelHooks has no hook Missing"},
        {{"Greet", "Levels"}, {1}, "InvokeFunction: Exception: Tests.LevelHooks.Greet takes 2 arguments, not 1"},
        {{"Fail", "Levels"}, {}, "InvokeFunction: Exception: broken; Stack: "},
        {{"", "Levels"}, {}, ""},
    };
    for (const auto &[call, arguments, message] : cases)
        EXPECT_TRUE(call.ExecuteStatic(arguments).ErrorMessage().starts_with(message)) << message;
    // The third argument turns a missing hook into a success.
    EXPECT_TRUE((PexlarFuncRPC{"Missing", "Levels"}.ExecuteStatic({}, {}, true).NoError()));
}

TEST_F(HooksTest, AnEntryForABaseStandsForItsClassesLast) {
    // The entry for the base class comes first in the list, yet the exact class wins. The tooltips
    // have no entry of their own and fall back to the base.
    main->assetTypes = {{.assetType = "DataAsset"}, {.assetType = "PexlarConfig"}};
    EXPECT_EQ(main->GetAssetTypeInfo(config.get()), &main->assetTypes[1]);
    const auto tooltips = CreateAsset<PexlarTooltipDB>();
    EXPECT_EQ(main->GetAssetTypeInfo(tooltips.get()), &main->assetTypes[0]);
}
