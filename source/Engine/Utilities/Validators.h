#pragma once

#include "Foundation/Asset.h"

#include <string>
#include <vector>

namespace Norvex {

// Says whether something may be done: at all, or with this subject.
template <typename... Subject>
class IActionValidator {
public:
    virtual ~IActionValidator() = default;
    virtual bool IsValid(const Subject &...subject) = 0;
};

// A designers' condition: whether a popup may show, a quest begin, an offer be made. Asking may
// change things: one that holds only once has used up its answer.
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

// A condition that judges something. Where nothing is at hand, it judges that: an empty T.
template <typename T>
class DataAssetValidator : public AssetValidator, public IDataValidator<T> {
public:
    bool IsValid() override { return this->IsDataValid(T()); }

    static void Describe(TypeDescription<DataAssetValidator> type) { type.template Base<AssetValidator>(); }
};

// What conditions and popups are told of the occasion.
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

    // What this is about; null until it is set.
    Value Object() const {
        const Value *object = data.Find(OBJ_KEY);
        return object ? *object : Value();
    }
    void SetObject(Value value) { SetOrAddValue(OBJ_KEY, std::move(value)); }

private:
    Dictionary data;
};

// Judges a context, which may be none.
using ContextualAssetValidator = DataAssetValidator<const IContext *>;
template <typename Context>
using TypedContextualAssetValidator = DataAssetValidator<Context>;

// --- Conditions that fit everywhere ---

class ConstantValidator final : public AssetValidator {
public:
    bool IsValid() override { return value; }
    static void Describe(TypeDescription<ConstantValidator> type);

private:
    bool value = false;
};

// Only in builds with the switch DEVELOPMENT_BUILD.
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

// For the environment that the build is made for, "PRODUCTION".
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

// Both ask in their order, and no further than they need to. Without any, "and" holds and "or" does not.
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
