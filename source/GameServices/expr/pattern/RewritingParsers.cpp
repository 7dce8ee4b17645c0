/*
 * Evaluates a condition by replacing pieces of its text with their results until no piece matches.
 * ExpressionParser leads: it expands loops, then square brackets, then the innermost parentheses,
 * whose content goes through arithmetic, comparison and boolean logic in turn. Parsers for a piece
 * are constructed with the outer one, so that they draw on the same work counter and count their
 * depth. Results travel between the steps as text, so what ResultText writes must be readable by
 * extractObject.
 */
#include "GameServices/expr/pattern/RewritingParsers.h"

#include "Foundation/Culture.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/expr/ExpressionError.h"
#include "GameServices/expr/ValueText.h"

#include <charconv>

namespace gs::expr::pattern {

namespace {

constexpr std::string_view productOperators[] = {"*", "/"};
constexpr std::string_view sumOperators[] = {"+", "-"};
constexpr std::string_view comparisonOperators[] = {"<", ">", "<=", ">=", "==", "!="};
constexpr std::string_view andOperators[] = {"&&"};
constexpr std::string_view orOperators[] = {"||"};
constexpr std::string_view joiningOperators[] = {"*", "/", "+", "-", "||", "&&"};

bool IsAsciiDigit(char character) { return character >= '0' && character <= '9'; }
// Minus and point belong to words, so that -5, 2.5 and a path are each one operand. The cast is
// needed because isalnum is undefined for negative characters.
bool IsPathCharacter(char character) {
    return std::isalnum(static_cast<unsigned char>(character)) || character == '-' || character == '.' ||
           character == '_';
}
bool IsWordCharacter(char character) { return IsPathCharacter(character) || character == '"'; }

// The Take functions remove what they find from the front of the text.
std::string_view TakeWhile(std::string_view &text, bool (*belongs)(char)) {
    const std::string_view taken(text.begin(), std::ranges::find_if_not(text, belongs));
    text.remove_prefix(taken.size());
    return taken;
}

bool TakeLiteral(std::string_view &text, std::string_view literal) {
    if (!text.starts_with(literal))
        return false;
    text.remove_prefix(literal.size());
    return true;
}

// Demands the follower right after the operator, and removes both. This keeps < from matching the
// front of <=, although it comes first in the list. Without a match, the text stays as it is.
std::string_view TakeOperator(std::string_view &text, std::span<const std::string_view> operators, char follower) {
    for (const std::string_view candidate : operators) {
        if (text.size() > candidate.size() && text[candidate.size()] == follower && TakeLiteral(text, candidate)) {
            text.remove_prefix(1);
            return candidate;
        }
    }
    return {};
}

// Reads an optional sign and digits. A point must have at least one digit after it.
std::optional<double> AsPlainNumber(std::string_view text) {
    if (text.empty() || !IsAsciiDigit(text.back()))
        return std::nullopt;
    return TryParse<double>(text, NumberStyle::Sign | NumberStyle::Point);
}

// Writes numbers without an exponent, as AsPlainNumber wouldn't read them otherwise.
std::string ResultText(const Value &value) {
    // Infinity and NaN have no digits to write, so they go to TextOf.
    if (!value.Is<double>() || !std::isfinite(value.Get<double>()))
        return TextOf(value);
    // Has room for the longest fixed notation of a double, which takes fewer than 330 characters
    // near the smallest magnitudes.
    char digits[400];
    // Adding 0.0 turns a negative zero into a plain one, so that the text is 0 and not -0.
    return {digits, std::to_chars(digits, std::end(digits), value.Get<double>() + 0.0, std::chars_format::fixed).ptr};
}

// Text that isn't a number counts as 0. With user.coins missing, user.coins + 5 is thus 5.
double OperandOf(const Value &value) {
    return value.IsText() ? TryParse<double>(value.AsText()).value_or(0) : Convert<double>(value);
}

// A missing path arrives as the text null. It can be compared with null or another text, but
// throws against a number or a boolean, as the kinds differ.
int CompareOperands(const Value &left, const Value &right) {
    if (left.IsText() && right.IsText())
        return CompareCulture(left.AsText(), right.AsText());
    if (left.Kind() != right.Kind() || !(left.IsNumber() || left.Is<bool>()))
        throw ExpressionError("Can't compare values {0} and {1}", TextOf(left), TextOf(right));
    const double first = Convert<double>(left), second = Convert<double>(right);
    return first < second ? -1 : first == second ? 0 : 1;
}

}

BaseParser::BaseParser(std::string expression, Dictionary data)
    : expression(std::move(expression)), data(std::move(data)), workLeft(std::make_shared<int64_t>(MaxWork)) {}

BaseParser::BaseParser(std::string expression, Dictionary data, const BaseParser &outer)
    : expression(std::move(expression)), data(std::move(data)), workLeft(outer.workLeft), nesting(outer.nesting + 1) {
    if (nesting > MaxNesting)
        throw ExpressionError("Nested too deep");
    // The parameter has been moved from, so only the member still has the text. The extra 1 makes
    // an empty piece cost something, too.
    spend(this->expression.size() + 1);
}

// Literals are tried before paths: 1.5 is a number and not step 5 of entry 1, and data entries
// named true or null can't be reached by their bare names.
Value BaseParser::extractObject(std::string_view text) const {
    if (const std::optional<double> number = AsPlainNumber(text))
        return *number;
    if (text.size() >= 2 && text.front() == '"' && text.back() == '"')
        return Replace(text, "\"", "");
    if (text == "true" || text == "True" || text == "false" || text == "False")
        return text.size() == 4;
    if (text == "null")
        return text;

    Value found = data;
    for (const std::string &step : Split(text, '.')) {
        if (found.IsDictionary()) {
            // Tested before the lookup, so an entry that is itself called length is hidden by the
            // count.
            if (step == "length")
                return double(found.AsDictionary().Count());
            found = ValueAt(found.AsDictionary(), step);
        } else if (found.IsList()) {
            if (step == "length")
                return double(found.AsList().Count());
            found = found.AsList()[Parse<size_t>(step)];
        } else {
            // A path that goes on below a plain value or a null ends as the text null instead of
            // failing.
            return "null";
        }
    }
    // Makes integers from the data the same kind as number literals, which CompareOperands
    // requires of its operands.
    return found.IsNumber() ? Value(Convert<double>(found)) : found.IsNull() ? Value("null") : found;
}

// Numbers are true only above 0, so 0 and -2 are false and 0.5 is true. Other texts are true, even
// the empty one, except for the spellings of false and null tested here.
bool BaseParser::convertToBoolean(const Value &value) {
    const std::string text = ResultText(value);
    if (const std::optional<double> number = AsPlainNumber(text))
        return *number > 0;
    return text != "false" && text != "False" && text != "null";
}

// A replacement can complete a match that begins before the resumed position, as when an inner
// parenthesis disappears. Passes are therefore repeated until one changes nothing.
void BaseParser::rewrite(Pattern pattern, const std::function<std::string(const Match &)> &evaluate, Resume resume) {
    for (bool hasChanged = true; std::exchange(hasChanged, false);) {
        spend(expression.size());
        for (size_t from = 0; const std::optional<Match> match = pattern(expression, from); hasChanged = true) {
            // The groups are views into the expression, so the result must be finished before the
            // replacement invalidates them.
            const std::string result = evaluate(*match);
            // The extra 1 makes even empty results use up the limit, so that every replacement
            // brings the end nearer.
            spend(result.size() + 1);
            expression.replace(match->begin, match->end - match->begin, result);
            from = match->begin + (resume == Resume::AfterResult ? result.size() : 0);
        }
    }
}

void BaseParser::spend(size_t work) const {
    if ((*workLeft -= int64_t(work)) < 0)
        throw ExpressionError("Too much work");
}

// Finds an innermost pair: the first bracket of either sort after the opening one must be the
// closing one. In "(a + (b))" the search passes over position 0 and returns the range 5 to 8 with
// the group b. Empty pairs are passed over and stay in the text.
template <char Open, char Close>
std::optional<BaseParser::Match> BaseParser::enclosed(std::string_view text, size_t from) {
    constexpr char brackets[] = {Open, Close, 0};
    for (size_t open = text.find(Open, from); open != text.npos; open = text.find(Open, open + 1)) {
        const size_t next = text.find_first_of(brackets, open + 1);
        if (next != text.npos && text[next] == Close && next > open + 1)
            return Match{open, next + 1, {text.substr(open + 1, next - open - 1)}};
    }
    return std::nullopt;
}

template <const auto &Operators>
std::optional<BaseParser::Match> BaseParser::operation(std::string_view text, size_t from) {
    while (from < text.size()) {
        std::string_view rest = text.substr(from);
        const std::string_view left = TakeWhile(rest, IsWordCharacter);
        const std::string_view sign = !left.empty() && TakeLiteral(rest, " ") ? TakeOperator(rest, Operators, ' ') : "";
        if (const std::string_view right = sign.empty() ? "" : TakeWhile(rest, IsWordCharacter); !right.empty())
            return Match{from, text.size() - rest.size(), {left, sign, right}};
        // Skips the word and the character that ended it, so the search goes on at a later word
        // and not inside this one. Without a word, it moves on by one character.
        from += left.size() + 1;
    }
    return std::nullopt;
}

std::optional<BaseParser::Match> BaseParser::forEach(std::string_view text, size_t from) {
    for (size_t begin = text.find('$', from); begin != text.npos; begin = text.find('$', begin + 1)) {
        std::string_view rest = text.substr(begin + 1);
        const std::string_view marker = TakeWhile(rest, IsAsciiDigit);
        if (marker.empty() || !TakeLiteral(rest, "for each ("))
            continue;
        const std::string_view path = TakeWhile(rest, IsPathCharacter);
        const std::string_view sign = TakeLiteral(rest, ", ") ? TakeOperator(rest, joiningOperators, ',') : "";
        if (path.empty() || sign.empty() || !TakeLiteral(rest, " {"))
            continue;
        constexpr std::string_view closing = "})$";
        for (size_t close = rest.find(closing); close != rest.npos; close = rest.find(closing, close + 1)) {
            std::string_view after = rest.substr(close + closing.size());
            // The number after the closing mark must equal the opening one, so the end of a nested
            // loop with another number is passed over and stays in the body. Taking all digits
            // keeps 1 from matching the front of 12.
            if (TakeWhile(after, IsAsciiDigit) == marker)
                return Match{begin, text.size() - after.size(), {path, sign, rest.substr(0, close)}};
        }
    }
    return std::nullopt;
}

bool ExpressionParser::needsParsing(std::string_view text) { return enclosed<'(', ')'>(text, 0).has_value(); }

std::string ExpressionParser::parse() {
    // Loops must go first, as brackets and parentheses in their bodies can use "value", "index" or
    // "key", which exist only in the loop's own data. Square brackets go before the operators, as
    // they aren't word characters and would split a path.
    rewriteWith<ForEachParser>(expression);
    rewriteWith<PathVariableParser>(expression);
    evaluateExpression();
    // The remaining word can still be a path, such as a condition that is only user.active, so it
    // is looked up once more.
    return ResultText(extractObject(expression));
}

void ExpressionParser::evaluateExpression() {
    // The added pair makes the whole expression the last parenthesis to be evaluated, so text
    // outside inner parentheses needs no separate handling.
    expression = "(" + expression + ")";
    rewrite(enclosed<'(', ')'>, [&](const Match &match) { return evaluateParenthesis(std::string(match.groups[0])); });
}

// The order of the calls is the operators' precedence: 1 + 2 > 2 && a becomes 3 > 2 && a before
// the comparison is looked at, and && comes last.
std::string ExpressionParser::evaluateParenthesis(std::string inside) const {
    rewriteWith<MathParser>(inside);
    rewriteWith<ComparisonParser>(inside);
    rewriteWith<BooleanParser>(inside);
    return inside;
}

template <typename Parser>
void ExpressionParser::rewriteWith(std::string &text) const {
    // Without a match, no parser is constructed, which saves its share of the work limit and a
    // level of nesting.
    if (Parser::needsParsing(text))
        text = Parser(std::move(text), data, *this).parse();
}

bool MathParser::needsParsing(std::string_view text) {
    return operation<productOperators>(text, 0) || operation<sumOperators>(text, 0);
}

std::string MathParser::parse() {
    const auto calculate = [&](const Match &match) {
        const double left = OperandOf(extractObject(match.groups[0]));
        const double right = OperandOf(extractObject(match.groups[2]));
        const char sign = match.groups[1].front();
        return ResultText(sign == '*'   ? left * right
                          : sign == '/' ? left / right
                          : sign == '+' ? left + right
                                        : left - right);
    };
    // Resuming at the result keeps the evaluation going from left to right: 10 - 2 - 3 - 1 becomes
    // 8 - 3 - 1, 5 - 1 and 4. Resuming after it would next match 3 - 1, and end with 8 - 2 = 6.
    rewrite(operation<productOperators>, calculate, Resume::AtResult);
    rewrite(operation<sumOperators>, calculate, Resume::AtResult);
    return expression;
}

bool ComparisonParser::needsParsing(std::string_view text) {
    return operation<comparisonOperators>(text, 0).has_value();
}

std::string ComparisonParser::parse() {
    rewrite(operation<comparisonOperators>, [&](const Match &match) {
        const int order = CompareOperands(extractObject(match.groups[0]), extractObject(match.groups[2]));
        const std::string_view sign = match.groups[1];
        // Has to be handled first, as != also ends in =, which the next line takes as true for
        // equal operands.
        if (sign == "!=")
            return ToText(order != 0);
        // A smaller left side satisfies the signs that begin with <, a greater one those that
        // begin with >, and equal sides those that end in =.
        return ToText(order < 0 ? sign.front() == '<' : order > 0 ? sign.front() == '>' : sign.back() == '=');
    });
    return expression;
}

bool BooleanParser::needsParsing(std::string_view text) {
    return operation<andOperators>(text, 0) || operation<orOperators>(text, 0);
}

std::string BooleanParser::parse() {
    // Both operands are looked up before joining, so a failing lookup on the right throws even if
    // the left side already decides.
    const auto join = [&](const Match &match) {
        const bool left = convertToBoolean(extractObject(match.groups[0]));
        const bool right = convertToBoolean(extractObject(match.groups[2]));
        return ToText(match.groups[1] == "&&" ? left && right : left || right);
    };
    // All && are replaced before the first ||, so a || b && c means a || (b && c). The grouping
    // within a chain of one operator doesn't change its result, so the search may resume after
    // each replacement.
    rewrite(operation<andOperators>, join);
    rewrite(operation<orOperators>, join);
    return expression;
}

bool ForEachParser::needsParsing(std::string_view text) { return forEach(text, 0).has_value(); }

std::string ForEachParser::parse() {
    rewrite(forEach, [&](const Match &match) {
        const auto [path, sign, body] = match.groups;
        const std::vector<std::string> results = resultsFor(path, body);
        if (results.empty())
            throw ExpressionError("Missing iteratable object at path {0}", path);
        // Joins the results into a new expression and evaluates it with the data outside the loop.
        // For the scores 3 and 5, the body value * 2 and the operator +, this is 6 + 10, which
        // gives 16.
        return ExpressionParser(Join(Format(" {0} ", sign), results), data, *this).parse();
    });
    return expression;
}

std::vector<std::string> ForEachParser::resultsFor(std::string_view path, std::string_view body) const {
    const Value container = extractObject(path);
    if (!container.IsList() && !container.IsDictionary())
        throw ExpressionError("Object at path {0} is not iterable", path);

    // A new dictionary takes the entries, so that the loop's names don't get into the data that
    // the text outside the loop sees. The copying counts as work.
    const Dictionary scope;
    spend(data.Count());
    for (const auto &[key, value] : data)
        scope.Add(key, value);
    std::vector<std::string> results;
    const auto evaluateFor = [&](std::string_view placeName, const Value &place, const Value &value) {
        // Set replaces the names of the previous element, and hides entries of the same name from
        // the data or an outer loop.
        scope.Set(placeName, place);
        scope.Set("value", value);
        results.push_back(ExpressionParser(std::string(body), scope, *this).parse());
        spend(results.back().size());
    };
    if (container.IsList()) {
        for (const Value &element : container.AsList())
            evaluateFor("index", int32_t(results.size()), element);
    } else {
        for (const auto &[key, value] : container.AsDictionary())
            evaluateFor("key", key, value);
    }
    return results;
}

bool PathVariableParser::needsParsing(std::string_view text) { return enclosed<'[', ']'>(text, 0).has_value(); }

// Inner brackets are replaced first, and their result becomes part of the outer path. With a
// user.level of 3, levels.[user.level].stars turns into levels.3.stars; ResultText writes the
// double without a decimal point, so it stays a single step.
std::string PathVariableParser::parse() {
    rewrite(enclosed<'[', ']'>,
            [&](const Match &match) { return ExpressionParser(std::string(match.groups[0]), data, *this).parse(); });
    return expression;
}

}
