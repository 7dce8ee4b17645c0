/*
 * Checks how services are found by name, wired through their constructors, shared and ended, and
 * how a descriptor decides which classes are used. The small types below are registered under full
 * names, so registries and specs can refer to them as text; Barrow needs a Wheel, which lets one
 * lookup pull in a second service. Later tests feed descriptors to the registry builder and the
 * class factory, and the last one hands a freshly built descriptor to the registry builder.
 */
#include "Foundation/Describe.h"
#include "GameServices/DescriptorBuilder.h"
#include "GameServices/async/AsyncOpManager.h"
#include "GameServices/data/Data.h"
#include "GameServices/di/ClassFactory.h"
#include "GameServices/di/GSInjectorBuilder.h"
#include "GameServices/di/Service.h"
#include "GameServices/environment/DefaultEnvironment.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace gs::wiring {

using data::JSON;
using testing::HasSubstr;
using testing::ThrowsMessage;

struct Wheel {
    virtual ~Wheel() = default;
};
struct Cart {
    virtual ~Cart() = default;
};
// A service whose interface is a virtual base class, as it is for implementations of Persistence.
struct Spoked : di::Service, virtual Wheel {
    static void Describe(TypeDescription<Spoked>) {}
    void OnConstructed() override { madeAs = Type::OfObject(*this).FullName(); }
    void OnDispose() override { ++disposals; }
    std::string madeAs;
    int disposals = 0;
};
struct Barrow : Cart, di::PriorityService {
    explicit Barrow(Wheel &wheel) : wheel(wheel) {}
    static void Describe(TypeDescription<Barrow> type) { type.Constructor<Wheel &>(); }
    Wheel &wheel;
};
// Closes a circle when it serves as the Wheel: Cart is built as Barrow, Barrow asks for a Wheel,
// and Towed asks for the Cart that is still being built.
struct Towed : Wheel {
    explicit Towed(Cart &) {}
    static void Describe(TypeDescription<Towed> type) { type.Constructor<Cart &>(); }
};
struct Broken : di::Service, Wheel {
    static void Describe(TypeDescription<Broken>) {}
    void OnConstructed() override { throw Error("split"); }
};
struct Doubling : async::AsyncOp {
    static void Describe(TypeDescription<Doubling>) {}
    Dictionary Execute(const Dictionary &params) override { return {{"n", Convert<int>(params["n"]) * 2}}; }
};
DESCRIBED_TYPE(Spoked, "gs.wiring.Spoked")
DESCRIBED_TYPE(Barrow, "gs.wiring.Barrow")
DESCRIBED_TYPE(Towed, "gs.wiring.Towed")
DESCRIBED_TYPE(Broken, "gs.wiring.Broken")
DESCRIBED_TYPE(Doubling, "gs.wiring.Doubling")

TEST(Injector, WiresSharesAndDisposes) {
    // The entries take four forms: a type name, a type that does not exist and matters only once
    // it is needed, the name of another service, and a type name with a star, which gives a new
    // object for each lookup.
    di::DefaultInjector injector({{"gs.wiring.Cart", "gs.wiring.Barrow"},
                                  {"later", "gs.wiring.NotBuiltYet"},
                                  {"gs.wiring.Wheel", "gs.wiring.Spoked"},
                                  {"alias", "gs.wiring.Wheel"},
                                  {"spare", "*gs.wiring.Spoked"}});
    std::vector<std::string> created;
    injector.OnServiceCreated.Add(
        [&](const di::ServiceCreatedEventArgs &args) { created.push_back(args.ServiceName); });
    injector.LoadPrioritySingletons();

    // No entry has the key gs.wiring.Spoked, so this lookup by implementing class has to lead to
    // the one shared Wheel.
    Spoked &wheel = injector.GetService<Spoked>();
    EXPECT_EQ(&injector.GetService<Barrow>().wheel, &wheel);
    EXPECT_EQ(wheel.madeAs, "gs.wiring.Spoked");
    EXPECT_EQ(injector.GetService("alias").As<Wheel>().get(), &wheel);
    const auto spare = injector.GetService("spare").As<Spoked>();
    EXPECT_NE(injector.GetService("spare").As<Spoked>(), spare);
    // The wheel comes first because Barrow's constructor needs it. The event gives the registry
    // key and not the class, and neither the alias nor the two spares add a name.
    EXPECT_THAT(created, testing::ElementsAre("gs.wiring.Wheel", "gs.wiring.Cart"));
    EXPECT_THAT(injector.IterateServices<Wheel>(), testing::ElementsAre(&wheel));
    EXPECT_THAT([&] { injector.RunServicesAvailabilityCheck(); },
                ThrowsMessage<APIError>("Service gs.wiring.NotBuiltYet not found"));

    injector.Dispose();
    // A repeated call must not run OnDispose again, so the count stays at 1.
    injector.Dispose();
    EXPECT_EQ(wheel.disposals, 1);
    // The spare is not shared, but the injector still has to end it.
    EXPECT_FALSE(wheel.IsAlive() || spare->IsAlive());
}

TEST(Injector, SaysWhyAServiceCannotBeMade) {
    // Each value takes the place of the Wheel, so the failure arises one level down, while the
    // argument of Barrow is being made, and has to reach the caller of GetService<Cart>.
    const std::pair<Value, std::string> cases[] = {
        {"gs.wiring.Towed", "Circular dependency detected while building service gs.wiring.Cart"},
        {7, "Undefined service gs.wiring.Wheel"},
        {"gs.wiring.Square", "class 'gs.wiring.Square' not found (or not public) using assembly paths"},
        {"gs.wiring.Doubling", "Unable to coerce type gs.wiring.Doubling to constructor argument #0"},
        {"gs.wiring.Broken", "class 'gs.wiring.Broken' constructor threw error: "},
        {"Hostside.Sprite", "not found"},
    };
    for (const auto &[wheel, message] : cases) {
        di::DefaultInjector injector({{"gs.wiring.Cart", "gs.wiring.Barrow"}, {"gs.wiring.Wheel", wheel}});
        EXPECT_THAT([&] { injector.GetService<Cart>(); }, ThrowsMessage<APIError>(HasSubstr(message)));
        // A failed build leaves no Wheel behind, not even Broken, whose object existed before its
        // hook threw.
        EXPECT_THAT(injector.IterateServices<Wheel>(), testing::IsEmpty());
    }
}

TEST(Injector, TheRegistryFollowsPlatformVersionAndOverrides) {
    const auto registry = [](std::string_view json) {
        return di::GSInjectorBuilder::CreateRegistry(JSON::LaxParse<Dictionary>(json));
    };
    const std::pair<std::string_view, std::string_view> managers[] = {
        {"{platform:'ios', version:2}", "gs.state.DeviceStateManager"},
        {"{platform:'mac', version:7}", "gs.state.DefaultStateManager"},
        {"{platform:'web', version:2}", "gs.state.WebStateManager"},
        {"{platform:'web', version:1}", "gs.state.WebLegacyStateManager"},
        {R"({platform:'web', version:1, di:{"gs.state.StateManager":'Own'}})", "Own"},
    };
    for (const auto &[json, manager] : managers) {
        // The classes differ by platform but the number of entries does not; the override under di
        // replaces a default and adds none.
        EXPECT_EQ(registry(json).Count(), 64);
        EXPECT_EQ(registry(json)["gs.state.StateManager"].AsText(), manager);
    }
    EXPECT_EQ(registry("{noInjectorDefaults:true, di:{a:'b'}}").Count(), 1);
    EXPECT_THROW(registry("{platform:'android'}"), APIError);
    EXPECT_THROW(registry("{platform:'Android', version:2}"), APIError);
}

TEST(Injector, FactoriesMakeTheOperationsThatTheDescriptorNames) {
    // A class name with a leading dot is completed with the package, so '.wiring.Doubling' becomes
    // gs.wiring.Doubling; without the dot it is looked up as it stands. With needsClasses false, a
    // spec such as remote may lack its class.
    const auto run = [](std::string_view specs, bool needsClasses) {
        environment::DefaultEnvironment env;
        env.Init({{"package", "gs"}, {"ops", JSON::LaxParse(specs)}});
        const di::ClassFactory<async::AsyncOp> factory("op", env, needsClasses);
        return JSON::Stringify(factory.Instantiate("twice")->Execute({{"n", 4}}));
    };
    EXPECT_EQ(run("{twice:{class:'.wiring.Doubling'}, remote:{}}", false), R"({"n":8})");
    // The spec named other is refused for its type although only twice is asked for, so the
    // factory does not check just the wanted spec.
    const std::pair<std::string_view, std::string> refused[] = {
        {"{remote:{}}", "Spec for 'remote' missing class attribute"},
        {"{twice:1}", "Invalid spec for op named 'twice'"},
        {"{twice:{class:'wiring.Doubling'}}", "Unable to locate type wiring.Doubling"},
        {"{other:{class:'.wiring.Spoked'}}", "must implement interface gs.async.AsyncOp"},
        {"{}", "op named 'twice' not found"},
    };
    for (const auto &entry : refused)
        EXPECT_THAT([&] { run(entry.first, true); }, ThrowsMessage<APIError>(HasSubstr(entry.second)));
}

TEST(DescriptorBuilder, WhatIsAppendedWinsOverTheDefaults) {
    DescriptorBuilder builder;
    // A port of -1 means none: the http part below has no port, while crm keeps 81.
    builder.SetGameId("game")
        .SetEnvironment({"test", {"http://a/", -1}, {"http://b/", 81}})
        .SetLocale("fr")
        .SetAppId(7);
    builder.SetStore(system::PlatformOptions::STORE::AMAZON);
    EXPECT_THAT([&] { builder.Build(); }, ThrowsMessage<Error>("Mandatory field missing: device id"));

    builder.SetDeviceId("d").SetVersion(StateVersion::v2).AppendState0({{"ftue", Dictionary{{"level", 3}}}});
    // A dot in AddValue leads into a nested dictionary, so http.user lands beside the url, whereas
    // the op name shop.get stays one key. The locale de replaces the fr set earlier, but a second
    // value for the same added path throws.
    builder.AddAsyncOp("shop.get", "a.B").AddValue("http.user", "me").AddValue("locale", "de");
    EXPECT_THROW(builder.AddValue("http.user", "you"), Error);
    const Dictionary built = builder.Build();
    EXPECT_EQ(JSON::Stringify(List{built["state0"].AsDictionary()["ftue"], built["http"], built["crm"],
                                   built["asyncOps"], built["locale"], built["store"], built["appId"]}),
              R"([{"level":3,"updatedAt":0},{"url":"http://a/","user":"me"},{"url":"http://b/","port":81},)"
              R"({"shop.get":{"class":"a.B"}},"de","amazon","7"])");
    EXPECT_EQ(di::GSInjectorBuilder::CreateRegistry(built)["gs.state.StateManager"].AsText(),
              "gs.state.DeviceStateManager");
}

}
