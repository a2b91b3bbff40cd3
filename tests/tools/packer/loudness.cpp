#include "tests/tools/packer/loudness.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <utility>

namespace heron {

namespace {

// A filter of second order: `b` weighs the last three inputs, `a` the last two outputs.
struct Filter {
    double b0, b1, b2, a1, a2;

    void Apply(std::vector<double>& samples) const {
        double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        for (double& sample : samples) {
            const double y = b0 * sample + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            x2 = std::exchange(x1, sample);
            y2 = std::exchange(y1, y);
            sample = y;
        }
    }
};

// The head, which lifts what is high by 4 dB.
Filter HighShelf(double rate) {
    const double k = std::tan(std::numbers::pi * 1681.97445 / rate);
    const double q = 0.70717524;
    const double high = std::pow(10, 3.99984385 / 20);
    const double band = std::pow(high, 0.49966677);
    const double a0 = 1 + k / q + k * k;
    return {(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0,
            (high - band * k / q + k * k) / a0, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

// The ear, which hardly hears what is very low.
Filter HighPass(double rate) {
    const double k = std::tan(std::numbers::pi * 38.1354709 / rate);
    const double q = 0.50032704;
    const double a0 = 1 + k / q + k * k;
    return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

// The mean power of blocks of 0.4 seconds; one begins every 0.1 seconds.
std::vector<double> BlockPowers(std::vector<double> samples, int rate) {
    HighShelf(rate).Apply(samples);
    HighPass(rate).Apply(samples);
    const auto step = rate / 10;
    std::vector<double> powers;
    for (auto block = samples.begin(); samples.end() - block >= 4 * step; block += step) {
        powers.push_back(std::inner_product(block, block + 4 * step, block, 0.0) / (4 * step));
    }
    return powers;
}

double Loudness(double power) {
    return -0.691 + 10 * std::log10(power);
}

// The mean of the blocks that are louder than that.
double MeanAbove(const std::vector<double>& powers, double loudness) {
    double sum = 0;
    int count = 0;
    for (const double power : powers) {
        if (Loudness(power) > loudness) {
            sum += power;
            count++;
        }
    }
    return sum / count;
}

}  // namespace

double LoudnessOfSong(const std::vector<double>& samples, int rate) {
    const std::vector<double> powers = BlockPowers(samples, rate);
    return Loudness(MeanAbove(powers, Loudness(MeanAbove(powers, -70)) - 10));
}

double LoudnessOfEffect(std::vector<double> samples, int rate) {
    const auto quiet = static_cast<size_t>(rate) * 4 / 10;  // so that a block can hold it all
    samples.insert(samples.begin(), quiet, 0);
    samples.insert(samples.end(), quiet, 0);
    return Loudness(std::ranges::max(BlockPowers(std::move(samples), rate)));
}

}  // namespace heron
