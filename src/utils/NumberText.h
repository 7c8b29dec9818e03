#pragma once

#include <cstdint>
#include <string>

// An amount as players read it: 99999, then 12.3万, 4567万 and 1.23亿. Never more than there is.
std::string shortNumber(int64_t amount);

// "60级", and "北境要塞 60级" where players of several districts meet.
std::string levelLine(int level, const std::string& district);

// A chance in thousandths: "45%".
std::string percentText(int thousandths);

// A time to wait: "08:05:59".
std::string clockText(int64_t seconds);

// Says in words what may take days: "2天13时", "13时5分", "5分".
std::string timeLeftText(int64_t seconds);

// When something was, Chinese time: "18:05", and with its date once that day is over.
std::string momentText(int64_t time, int64_t now);
