/*
 * Exercises the service container from binding to teardown. Small classes describe the constructor
 * the container should use, and DESCRIBED_TYPE registers them under a name. The tests bind them by
 * class, factory or instance, resolve them, and compare object identity, error messages and
 * exceptions. Two records help: a list that destructors append to shows the order of teardown, and
 * a counter fed by the container's creation event shows how many objects were built.
 */
#include "Engine/Services/Services.h"

#include "Engine/EngineFixture.h"
#include "Foundation/Describe.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace Norvex {

namespace {

struct ICake {
    virtual ~ICake() = default;
    virtual int Slices() const = 0;
};
// Not related to ICake, so one object has a different address for each interface. Tests cast both
// pointers to Bakery before comparing them.
struct IBread {
    virtual ~IBread() = default;
    virtual int Slices() const = 0;
};

// Lives outside the fixture because destructors write to it while the container is torn down. The
// fixture clears it, as services of an earlier test may have added to it.
std::vector<std::string> ended;

// An empty description is enough for a class that is built without arguments.
struct Oven {
    ~Oven() { ended.push_back("oven"); }
    static void Describe(TypeDescription<Oven>) {}
};

// Takes one constructor argument of each kind: its configuration object, another bound service, a
// logger named after the class, and the container itself. It keeps references, so whatever it was
// given has to outlive it.
struct Bakery : ICake, IBread {
    struct Config {
        int loaves = 1;
    };

    Bakery(Config &config, Oven &oven, TypedLogger &logger, Services &services)
        : config(config), oven(oven), logger(logger), services(services) {}
    int Slices() const override { return config.loaves * 12; }
    // Asks the container during teardown. If the oven can still be resolved, the bakery was
    // destroyed before the service it depends on.
    ~Bakery() override { ended.push_back(Services::Container().Resolve<Oven>() ? "bakery before oven" : "bakery"); }
    static void Describe(TypeDescription<Bakery> type) {
        // The mark names the configuration type that the class accepts. Without it a configuration
        // object is refused, as the last test shows for Oven.
        type.Constructor<Config &, Oven &, TypedLogger &, Services &>().Mark(
            ServiceConfigurationAttribute::Of<Config>());
    }

    Config &config;
    Oven &oven;
    TypedLogger &logger;
    Services &services;
};

// Hen and Egg need each other in their constructors, so neither can be built first.
struct Egg;
struct Hen {
    explicit Hen(Egg &) {}
    static void Describe(TypeDescription<Hen> type) { type.Constructor<Egg &>(); }
};
struct Egg {
    explicit Egg(Hen &) {}
    static void Describe(TypeDescription<Egg> type) { type.Constructor<Hen &>(); }
};

struct Broken {
    Broken() { throw FormatError("no flour"); }
    static void Describe(TypeDescription<Broken>) {}
};

class ServicesTest : public StageTest {
protected:
    ServicesTest() {
        ended.clear();
        services.OnServiceCreated.Add([this](const ServiceObject &) { ++created; });
    }

    Services &services = Services::Container();
    int created = 0;
};

}

// These names turn up in logger names and in messages about circles and bindings, while "Could not
// find service" uses the short name.
DESCRIBED_TYPE(Oven, "Tests.Oven")
DESCRIBED_TYPE(Bakery, "Tests.Bakery")
DESCRIBED_TYPE(Hen, "Tests.Hen")
DESCRIBED_TYPE(Egg, "Tests.Egg")
DESCRIBED_TYPE(Broken, "Tests.Broken")

TEST_F(ServicesTest, InterfacesOfOneClassShareAnObjectBuiltFromOtherBindings) {
    // NonLazy makes this binding a root, so ResolveRoots builds the bakery without a request for
    // it.
    services.Bind<ICake, Bakery>().NonLazy();
    services.Bind<IBread, Bakery>();
    services.Bind<Oven>();
    // The configuration object exists before its service does. The bakery gets a reference to this
    // same object later and so sees the 7.
    services.GetServiceConfigurationObject<ICake, Bakery::Config>()->loaves = 7;
    // All interfaces of a class share its configuration object.
    EXPECT_EQ((services.GetServiceConfigurationObject<IBread, Bakery::Config>()->loaves), 7);
    services.ResolveRoots();
    // The bakery and the oven. The oven is no root, but the bakery's constructor needs it. The
    // count is still 2 further down, because resolving again reuses both.
    EXPECT_EQ(created, 2);

    const auto bakery = dynamic_cast<Bakery *>(services.Resolve<ICake>());
    ASSERT_TRUE(bakery);
    EXPECT_EQ(dynamic_cast<Bakery *>(services.Resolve<IBread>()), bakery);
    EXPECT_EQ(bakery->config.loaves, 7);
    EXPECT_EQ(&bakery->oven, services.Resolve<Oven>());
    EXPECT_EQ(&bakery->services, &services);
    EXPECT_EQ(bakery->logger.Name(), "Tests.Bakery");
    EXPECT_EQ(created, 2);
    EXPECT_EQ(services.IterateServices<IBread>().size(), 1);
    // The class itself was never bound.
    EXPECT_FALSE(services.Resolve<Bakery>());

    // Destroys a service before those it depends on and drops the bindings too.
    services.ResetServicesContainer();
    EXPECT_THAT(ended, ElementsAre("bakery before oven", "oven"));
    EXPECT_FALSE(services.HasService<ICake>());
}

TEST_F(ServicesTest, OnlyAMissingInterfaceIsReported) {
    // Three quiet ways to find nothing: the optional call, a class that isn't bound, and an empty
    // reference. Resolve on an interface is the one that reports.
    EXPECT_FALSE(services.ResolveOpt<ICake>());
    EXPECT_FALSE(services.Resolve<Oven>());
    EXPECT_FALSE(ServiceRef<ICake>());
    EXPECT_THAT(TakeErrors(), IsEmpty());
    EXPECT_FALSE(services.Resolve<ICake>());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Could not find service ICake, stacktrace: ")));
    EXPECT_THROW(*ServiceRef<Oven>(), MissingReferenceError);
}

TEST_F(ServicesTest, AFactoryOfASharedServiceIsCalledOnceATransientOneEachTime) {
    int calls = 0;
    // The factory of a shared service is told the interface it is called for. It runs at the first
    // Resolve, and its object is kept for the later ones.
    services.BindFromMethod<ICake>([&](const Type &type) {
        ++calls;
        EXPECT_EQ(&type, &Type::Of<ICake>());
        struct Cake : ICake {
            int Slices() const override { return 8; }
        };
        return std::make_shared<Cake>();
    });
    EXPECT_TRUE(services.Resolve<ICake>());
    EXPECT_EQ(services.Resolve<ICake>(), services.Resolve<ICake>());
    EXPECT_EQ(calls, 1);

    std::vector<std::string> requesting;
    const auto makeOven = [&](const Type &type) {
        requesting.push_back(type.FullName());
        return std::make_shared<Oven>();
    };
    services.BindFromMethod<Oven>(makeOven, Services::Lifecycle::Transient);
    // The second argument is the type that asks, and the factory receives it. Without one it
    // receives the service's own type, hence Tests.Bakery and then Tests.Oven.
    const auto first = services.Resolve(Type::Of<Oven>(), &Type::Of<Bakery>()).As<Oven>();
    EXPECT_NE(services.Resolve(Type::Of<Oven>()).As<Oven>(), first);
    EXPECT_THAT(requesting, ElementsAre("Tests.Bakery", "Tests.Oven"));
    // The transient object would be destroyed before the caller could use it.
    EXPECT_THROW(services.Resolve<Oven>(), InvalidOperationError);
}

TEST_F(ServicesTest, CirclesAreDetectedAndFailuresRemembered) {
    services.Bind<Hen>();
    services.Bind<Egg>();
    try {
        // Building the hen asks for an egg, which asks for the hen still under construction. The
        // message names the type at which the circle closes.
        services.Resolve<Hen>();
        FAIL() << "A circle was built";
    } catch (const InvalidOperationError &error) {
        EXPECT_EQ(error.Message(), "Circular dependency detected while building service Tests.Hen with interface "
                                   "Tests.Hen");
    }

    services.Bind<Broken>();
    // The constructor's exception doesn't reach the caller. It is logged, followed by the message
    // about the missing service.
    EXPECT_FALSE(services.Resolve<Broken>());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no flour"), HasSubstr("Could not find service Broken")));
    // Just one message this time, as the constructor is not run again after it has failed.
    EXPECT_FALSE(services.Resolve<Broken>());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Could not find service Broken")));
}

TEST_F(ServicesTest, AComponentIsAServiceUntilItIsDestroyed) {
    struct Shelf : Component, ICake {
        int Slices() const override { return 0; }
    };
    Shelf *shelf = SceneObject::New("Shelf")->AddComponent<Shelf>();
    services.BindInstance<ICake>(shelf);
    EXPECT_EQ(services.Resolve<ICake>(), shelf);
    // The binding remains, but a destroyed component counts as missing. Unlike an interface that
    // was never bound, it is reported even when a reference is merely tested.
    DestroyImmediate(shelf);
    EXPECT_FALSE(ServiceRef<ICake>());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Could not find service ICake")));
    shelf = SceneObject::New("Shelf")->AddComponent<Shelf>();
    // Binding the same interface again replaces the dead component.
    services.BindInstance<ICake>(shelf);
    EXPECT_EQ(services.Resolve<ICake>(), shelf);
}

TEST_F(ServicesTest, OnlyMarkedClassesTakeConfigurationObjects) {
    services.Bind<Oven>();
    // Oven carries no mark, so the object is refused with a logged error instead of an exception,
    // and the binding itself stays usable.
    services.SetServiceConfigurationObject<Oven>(std::make_shared<Bakery::Config>());
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("Binding of type 'Tests.Oven' with concreteType 'Tests.Oven' does not have a "
                                      "ServiceConfigurationAttribute")));
    EXPECT_TRUE(services.Resolve<Oven>());
}

}
