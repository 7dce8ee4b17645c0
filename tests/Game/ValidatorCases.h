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

// Makes a validator with these fields, as if it came from a file.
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

// The facts with which a validator holds, and those with which it fails.
struct ValidatorCase {
    std::string_view validator;
    std::string_view holdsWith;
    // Facts, separated by blanks. Each of them makes the validator fail when it is added to holdsWith.
    std::string_view failsWith;
    bool holdsAgain = true;
    // The function of a fake that the validator must call, if any. The fake declares it with DEED.
    std::string_view deed = {};
    std::string_view fields = "{}";
};

// Cases that a feature's own tests add to the common test of all validators (UI/ValidatorsTests.cpp), which starts the
// game only once. Here, KenoValidator holds with TimeValid, and fails if Inactive is added:
//
//     static const ValidatorCases cases([] { ProvideEvent<FakeKeno>(); }, {{"KenoValidator", "TimeValid",
//     "Inactive"}});
class ValidatorCases {
public:
    // `provide` is called before the cases. It provides the fakes that the validators ask.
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
