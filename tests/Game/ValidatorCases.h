#pragma once

#include "Game/Facts.h"

#include "Engine/Utilities/Validators.h"
#include "Foundation/Asset.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

#include <gtest/gtest.h>

#include <initializer_list>
#include <vector>

namespace Tarrowby {

// With settings, as a file would have them.
template <typename T = Norvex::AssetValidator>
Owned<T> ValidatorOf(const Type &type, std::string_view fields = "{}") {
    const Owned<DataAsset> design(type.New<DataAsset>());
    for (const auto &[name, value] : Json::Parse(fields).AsDictionary())
        EXPECT_TRUE(Instance::Of(*design).Set(name, value)) << name;
    return CopyOf(dynamic_cast<T &>(*design));
}
template <typename T = Norvex::AssetValidator>
Owned<T> ValidatorNamed(std::string_view name, std::string_view fields = "{}") {
    return ValidatorOf<T>(Require(Type::Find(Format("Tarrowby.{0}", name)), name), fields);
}

// When a validator holds.
struct ValidatorCase {
    std::string_view validator;
    std::string_view holdsWith;
    // Each of them alone.
    std::string_view failsWith;
    bool holdsAgain = true;
    // What asking has done.
    std::string_view deed = {};
    std::string_view fields = "{}";
};

// A feature's lines in the one test of all validators (UI/ValidatorsTests.cpp), which starts the game only once. They
// stand in the feature's own tests:
//
//     static const ValidatorCases cases([] { ProvideEvent<FakeKeno>(); }, {{"KenoValidator", "TimeValid",
//     "Inactive"}});
class ValidatorCases {
public:
    // First the fakes that the validators ask are provided.
    ValidatorCases(void (*provide)(), std::initializer_list<ValidatorCase> cases) : provide(provide), cases(cases) {
        All().push_back(this);
    }
    static std::vector<const ValidatorCases *> &All() {
        static std::vector<const ValidatorCases *> all;
        return all;
    }

    void (*const provide)();
    const std::vector<ValidatorCase> cases;
};

}
