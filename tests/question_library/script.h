// What the person and the library that understands questions say to each other in a test.
#pragma once

#include <deque>
#include <string>
#include <vector>

struct QuestionScript {
    struct Answer {
        unsigned status = 0;
        std::string text;          // a SELECT, or what is wrong
        std::string understood{};  // the question, in the library's words
        bool isCut = false;        // fills all of its room, without an end
    };
    std::deque<std::string> typed;  // one question after the other; none left: the person cancels
    std::deque<Answer> answers;
    std::string dictionary;  // that the person chooses; empty: he makes one
    bool refusesDatabase = false;

    std::vector<std::string> calls;  // each with the text that it was given
    int open = 0;                    // environments and connections
};
