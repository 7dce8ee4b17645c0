#pragma once

#include "Engine/Utilities/Validators.h"

#include <memory>

namespace gs::expr {
class ExpressionEvaluator;
}

namespace Tarrowby {

// Valid if all its validators are, or if it has none. Like AnyValidators, it passes the context on, and stops at the
// first validator that decides the result.
class AllValidators final : public Norvex::ContextualAssetValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;
    static void Describe(TypeDescription<AllValidators> type);

private:
    std::vector<Ref<Norvex::AssetValidator>> validators;
};

class AnyValidators final : public Norvex::ContextualAssetValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;
    static void Describe(TypeDescription<AnyValidators> type);

private:
    std::vector<Ref<Norvex::AssetValidator>> validators;
};

// Combines validators in a tree of "and" and "or". They get no context.
class CombinerValidator final : public Norvex::ContextualAssetValidator {
public:
    struct Comparison {
        // Returns null if this tree of "and" and "or" gives false, as an empty one does. Otherwise returns one of the
        // validators that gave true.
        Norvex::AssetValidator *Compare() const;
        static void Describe(TypeDescription<Comparison> type);

        bool isAnd = true;
        // Checked before the others; may be null.
        Ref<Norvex::AssetValidator> validator;
        std::vector<Comparison> others;
    };

    bool IsDataValid(const Norvex::IContext *const &) override { return compare.Compare() != nullptr; }
    static void Describe(TypeDescription<CombinerValidator> type);

private:
    Comparison compare;
};

// Evaluates an expression with the names of its validators, such as "IsHard && !HasFailed". All validators are asked,
// without a context. Throws if two have the same name, or if the result isn't true or false.
class ExpressionValidator final : public Norvex::ContextualAssetValidator {
public:
    ExpressionValidator();
    ~ExpressionValidator() override;

    bool IsDataValid(const Norvex::IContext *const &context) override;
    static void Describe(TypeDescription<ExpressionValidator> type);

protected:
    void OnEnabled() override;

private:
    std::vector<Ref<Norvex::ContextualAssetValidator>> validators;
    std::string evalExpression;

    std::unique_ptr<gs::expr::ExpressionEvaluator> progressExpr;
};

}
