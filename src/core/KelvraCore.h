// The long names of this folder's classes. They mean the same as the short ones, which everybody uses.
// Never write `using namespace KelvraCore`: "Util" would then be two things.
#pragma once

namespace Util {}
namespace BrandColor {}
namespace CommunicateWithS3 {}

namespace KelvraCore::Util {
namespace Util = ::Util;
namespace BrandColor = ::BrandColor;
namespace CommunicateWithS3 = ::CommunicateWithS3;
}  // namespace KelvraCore::Util
