#pragma once

#include "Foundation/Asset.h"

#include <string>
#include <vector>

namespace Norvex {

// Checks whether something is allowed, in general or for a subject.
template <typename... Subject>
class IActionValidator {
public:
    virtual ~IActionValidator() = default;
    virtual bool IsValid(const Subject &...subject) = 0;
};

// A condition that designers set, such as whether a popup may open. Checking it may change it: one that is true only
// once is then used up.
class AssetValidator : public DataAsset, public IActionValidator<> {
public:
    static void Describe(TypeDescription<AssetValidator> type);
};

template <typename T>
class IDataValidator {
public:
    virtual ~IDataValidator() = default;
    virtual bool IsDataValid(const T &data) = 0;
};

// A condition on some data. Without data, it checks an empty T.
template <typename T>
class DataAssetValidator : public AssetValidator, public IDataValidator<T> {
public:
    bool IsValid() override { return this->IsDataValid(T()); }

    static void Describe(TypeDescription<DataAssetValidator> type) { type.template Base<AssetValidator>(); }
};

// Information about the current situation for conditions and popups.
class IContext {
public:
    virtual ~IContext() = default;
    virtual const Dictionary &Data() const = 0;
};

class GenericContext : public IContext {
public:
    static constexpr std::string_view OBJ_KEY = "OBJ_KEY";

    const Dictionary &Data() const override { return data; }
    void SetOrAddValue(std::string_view key, Value value) { data.Set(key, std::move(value)); }

    // The object that the context is about, or null if it is not set.
    Value Object() const {
        const Value *object = data.Find(OBJ_KEY);
        return object ? *object : Value();
    }
    void SetObject(Value value) { SetOrAddValue(OBJ_KEY, std::move(value)); }

private:
    Dictionary data;
};

// Checks a context, which may be null.
using ContextualAssetValidator = DataAssetValidator<const IContext *>;
template <typename Context>
using TypedContextualAssetValidator = DataAssetValidator<Context>;

// --- General conditions ---

class ConstantValidator final : public AssetValidator {
public:
    bool IsValid() override { return value; }
    static void Describe(TypeDescription<ConstantValidator> type);

private:
    bool value = false;
};

// True only in builds with the switch DEVELOPMENT_BUILD.
class DebugBuildValidator final : public AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<DebugBuildValidator> type);
};

class InEditorValidator final : public AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<InEditorValidator> type);
};

// True if expectedEnvironment is "PRODUCTION", since every build is made for that environment.
class EnvironmentValidator final : public AssetValidator {
public:
    bool IsValid() override { return expectedEnvironment == "PRODUCTION"; }
    static void Describe(TypeDescription<EnvironmentValidator> type);

private:
    std::string expectedEnvironment;
};

class InverseValidator final : public AssetValidator {
public:
    bool IsValid() override { return !validator->IsValid(); }
    static void Describe(TypeDescription<InverseValidator> type);

private:
    Ref<AssetValidator> validator;
};

// True if all validators are true, or if there are none. OrValidatorCombiner needs at least one that is true. Both stop
// checking as soon as the result is certain.
class AndValidatorCombiner final : public AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<AndValidatorCombiner> type);

private:
    std::vector<Ref<AssetValidator>> validators;
};

class OrValidatorCombiner final : public AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<OrValidatorCombiner> type);

private:
    std::vector<Ref<AssetValidator>> validators;
};

}
