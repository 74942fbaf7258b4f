// How numbers, money and times are written for children.
#pragma once

#include <string>

// Throws if the number isn't from 0 to 999,999.
std::string NumberInWords(long long number);  // 342: three hundred and forty-two

std::string WithThousandsCommas(std::string digits);                    // 12500: 12,500
std::string DecimalText(long long top, long long bottom, bool commas);  // 5/2: 2.5; 12500/1: 12,500
std::string MoneyText(long long pence);                                 // 350: £3.50
std::string ClockText(long long minutes);                               // 65 minutes after midnight: 1:05
std::string TimeInWords(long long minutes);                             // 70: 10 past 1
