#pragma once

// The older language of conditions. Its text is rewritten, piece by piece, until one word is left:
//
//     user.level > 10 && (user.coins + 5) * 2 >= 100      operators stand between single spaces; a-b is one word
//     items.length > 2,  items.0.id == "gold"             paths into the data; a missing one is the text null
//     levels.[user.level].stars                           brackets put a result into a path
//     $1for each (scores, +, {value * 2})$1               a loop, which here adds up the doubled scores
//
// A loop evaluates the braces for each element, with its "value" and its "index" or "key", and joins the results by the
// operator. Both ends of a loop have the same number, and nested loops have different ones.

#include "Foundation/Value.h"

#include <functional>
#include <optional>

namespace gs::expr::pattern {

class BaseParser {
public:
    // The limits of one evaluation: how many characters it may read, and how many parsers may run within each other.
    // Without them, data could add new brackets and loops to the text for ever.
    static constexpr int64_t MaxWork = 4'000'000;
    static constexpr int MaxNesting = 64;

    BaseParser(std::string expression, Dictionary data);
    // Parses a piece of the outer parser's text, and shares its limits.
    BaseParser(std::string expression, Dictionary data, const BaseParser &outer);
    virtual ~BaseParser() = default;

    // Returns the text, but with results in place of the parts that this parser evaluates. Failures are thrown.
    virtual std::string parse() = 0;

    // The value that a word stands for. Every number is a double.
    Value extractObject(std::string_view text) const;
    static bool convertToBoolean(const Value &value);

protected:
    struct Match {
        size_t begin;
        size_t end;
        std::string_view groups[3];
    };
    // The first match that begins at the position or after it.
    using Pattern = std::optional<Match> (*)(std::string_view text, size_t from);
    // Where the search goes on after a replacement: at the result, which can then be the left operand of the next
    // operator, or after it.
    enum class Resume { AtResult, AfterResult };

    // Replaces the matches in the expression until there are none.
    void rewrite(Pattern pattern, const std::function<std::string(const Match &)> &evaluate,
                 Resume resume = Resume::AfterResult);
    void spend(size_t work) const;

    template <char Open, char Close>
    static std::optional<Match> enclosed(std::string_view text, size_t from);
    // Finds the next word, operator and word.
    template <const auto &Operators>
    static std::optional<Match> operation(std::string_view text, size_t from);
    // Finds the next loop. The groups are its path, the operator that joins its results, and the text in its braces.
    static std::optional<Match> forEach(std::string_view text, size_t from);

    std::string expression;
    Dictionary data;

private:
    std::shared_ptr<int64_t> workLeft;
    int nesting = 0;
};

class ExpressionParser : public BaseParser {
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view text);
    std::string parse() override;

private:
    void evaluateExpression();
    std::string evaluateParenthesis(std::string inside) const;
    template <typename Parser>
    void rewriteWith(std::string &text) const;
};

// Evaluates * and /, then + and -.
class MathParser : public BaseParser {
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view text);
    std::string parse() override;
};

// Compares numbers with numbers, texts with texts, and booleans with booleans.
class ComparisonParser : public BaseParser {
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view text);
    std::string parse() override;
};

// Evaluates &&, then ||.
class BooleanParser : public BaseParser {
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view text);
    std::string parse() override;
};

class ForEachParser : public BaseParser {
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view text);
    std::string parse() override;

private:
    std::vector<std::string> resultsFor(std::string_view path, std::string_view body) const;
};

class PathVariableParser : public BaseParser {
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view text);
    std::string parse() override;
};

}
