#pragma once

/// Whether the user has chosen dark windows for the whole system.
bool prefersDark();
