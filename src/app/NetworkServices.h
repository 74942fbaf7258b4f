// Gives the backend client and the host page's bridge what they ask of the folders above them.
#pragma once

void ConnectNetworkServices();
